import { pathCall } from '@/app/pathCall'
import { formatRelativeTime, toDate } from '@/shared/formats/times'
import type { SessionToken } from '@/types/profile'

/** The devices in the order to show them; undefined when the answer names none. */
export const fetchDevices = async () => (await pathCall('GET /devices')).devices

export const revokeDevice = ({ id }: SessionToken) => pathCall('DELETE /devices/:id', { at: { id } })

export const revokeOtherDevices = () => pathCall('POST /devices/revoke-all-other')

const MINUTE = 60_000
const WEEK = 7 * 24 * 60 * MINUTE

/** Tells how long ago a device was used, as "2 hours ago"; after a week the date and time. */
export function formatLastUsed(time?: string | null, now = new Date()): string {
  if (!time) return 'Never'
  const date = toDate(time)
  if (!date) return time
  const passed = now.getTime() - date.getTime()
  if (passed < MINUTE) return 'Just now'
  if (passed < WEEK) return formatRelativeTime(date, now)
  return `${date.toLocaleDateString()} ${date.toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' })}`
}
