import { isRecord, storedJson } from '@/shared/storedJson'

/** Written from outside the client, which only reads it. */
const ACCESS_KEY = 'beta_backtest_access'
const ACCESS_TIME = 10 * 60_000

const isAccess = (value: unknown): value is { timestamp: number } =>
  isRecord(value) && typeof value.timestamp === 'number'

/** Whether the browser was let in less than ten minutes ago; a stale or unreadable mark is removed. */
export function hasBetaAccess(now = Date.now()): boolean {
  const access = storedJson(ACCESS_KEY, isAccess, null)
  if (access && now - access.timestamp < ACCESS_TIME) return true
  localStorage.removeItem(ACCESS_KEY)
  return false
}

export const developerCode = (referCode: string, apiUrl: string) =>
  `// Static developer code
// Referral code: ${referCode}

const config = {
  apiUrl: '${apiUrl}',
  referCode: '${referCode}',
  version: '1.0.0',
}

export default config`
