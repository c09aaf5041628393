import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'

const isAccess = (value: unknown): value is { timestamp: number } =>
  isRecord(value) && typeof value.timestamp === 'number'

/** Whether this browser was let in less than `duration` ms ago; a stale or unreadable mark is removed. */
export function hasTimedAccess(key: string, duration: number, now = Date.now()): boolean {
  const access = storedJson(key, isAccess, null)
  if (access && now - access.timestamp < duration) return true
  localStorage.removeItem(key)
  return false
}
