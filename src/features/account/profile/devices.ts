import { http } from '@/app/http'
import { serviceAddress } from '@/app/config'
import { accepted } from '@/shared/failures'
import { formatRelativeTime, toDate } from '@/shared/times'
import type { SessionToken } from '@/types/profile'

const address = (path = '') => serviceAddress(`/api/v1/devices${path}`)

/** In the order to show; nothing when the answer names none. */
export async function fetchDevices(): Promise<SessionToken[] | undefined> {
  const { data } = await http.get<{ devices?: SessionToken[] }>(address())
  return accepted(data).devices
}

export const revokeDevice = async ({ id }: SessionToken) =>
  (await http.delete<unknown>(address(`/${encodeURIComponent(id)}`))).data

export const revokeOtherDevices = async () => (await http.post<unknown>(address('/revoke-all-other'), {})).data

const MINUTE = 60_000
const WEEK = 7 * 24 * 60 * MINUTE

/** "2 hours ago", and after a week the date and time. */
export function formatLastUsed(time?: string | null, now = new Date()): string {
  if (!time) return 'Never'
  const date = toDate(time)
  if (!date) return time
  const passed = now.getTime() - date.getTime()
  if (passed < MINUTE) return 'Just now'
  if (passed < WEEK) return formatRelativeTime(date, now)
  return `${date.toLocaleDateString()} ${date.toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' })}`
}
