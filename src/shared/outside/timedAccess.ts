import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'

const isAccess = (value: unknown): value is { timestamp: number } =>
  isRecord(value) && typeof value.timestamp === 'number'

/**
 * Tells whether access was noted in this browser less than `duration` milliseconds ago. Removes a stale or unreadable
 * note.
 */
export function hasTimedAccess(
  key: string,
  duration: number,
  now = Date.now(),
  place: 'localStorage' | 'sessionStorage' = 'localStorage',
): boolean {
  const access = storedJson(key, isAccess, null, place)
  if (access && now - access.timestamp < duration) return true
  window[place].removeItem(key)
  return false
}
