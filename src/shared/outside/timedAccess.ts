import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'

const isAccess = (value: unknown): value is { timestamp: number } =>
  isRecord(value) && typeof value.timestamp === 'number'

/**
 * Tells whether access was noted in this browser less than `duration` milliseconds ago. Removes a stale or unreadable
 * note.
 */
export function hasTimedAccess(key: string, duration: number, now = Date.now()): boolean {
  const access = storedJson(key, isAccess, null)
  if (access && now - access.timestamp < duration) return true
  localStorage.removeItem(key)
  return false
}
