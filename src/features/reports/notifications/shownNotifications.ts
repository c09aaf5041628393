import { toDate } from '@/shared/formats/times'
import type { Notification } from '@/types/notification'

export interface NotificationFilters {
  read: 'all' | 'unread' | 'read'
  channel: string
  type: string
}

export const NO_FILTERS: NotificationFilters = { read: 'all', channel: 'all', type: 'all' }

/** The types that have a card of their own. Everything else is regular. */
const RICH_TYPES = ['daily_pnl_report', 'safe_mode']

export function typeOf({ data }: Notification): string {
  const type = data?.type ?? ''
  return RICH_TYPES.includes(type) ? type : 'regular'
}

const createdAt = ({ created_at }: Notification) => toDate(created_at)?.getTime() ?? 0

/**
 * Returns the notifications that match the filters: pinned ones first, then unread ones, and the newest first among
 * them.
 */
export function shownNotifications(held: readonly Notification[], { read, channel, type }: NotificationFilters) {
  const isWanted = (one: Notification) =>
    (read === 'all' || one.is_read === (read === 'read')) &&
    (channel === 'all' || one.channel_type === channel) &&
    (type === 'all' || typeOf(one) === type)
  return held
    .filter(isWanted)
    .sort(
      (one, other) =>
        Number(other.is_pinned) - Number(one.is_pinned) ||
        Number(one.is_read) - Number(other.is_read) ||
        createdAt(other) - createdAt(one),
    )
}

/** Tells whether a message may need more than its first two lines. */
export const isLong = (message: string) => message.length > 180 || /\n|<[^>]+>/.test(message)

const EMPTY: readonly { holds: (filters: NotificationFilters) => boolean; title: string; text: string }[] = [
  {
    holds: ({ read }) => read === 'unread',
    title: 'No unread notifications',
    text: 'You have read all your notifications',
  },
  {
    holds: ({ read }) => read === 'read',
    title: 'No read notifications',
    text: 'Your read notifications will appear here',
  },
  {
    holds: ({ type }) => type === 'daily_pnl_report',
    title: 'No daily reports',
    text: 'Daily P&L reports will appear here',
  },
  {
    holds: ({ type }) => type === 'safe_mode',
    title: 'No safe mode alerts',
    text: 'Safe mode notifications will appear here when bots reach target profits',
  },
]

/** Says why no notification is shown. With `hasOlder`, there are older ones to load, which may match the filters. */
export function emptyTextOf(held: number, filters: NotificationFilters, hasOlder = false) {
  if (!held) return { title: 'No notifications yet', text: 'Your trading activity and alerts will appear here' }
  if (hasOlder) return { title: `None among the newest ${held}`, text: 'Load more to look through older ones' }
  return EMPTY.find(({ holds }) => holds(filters)) ?? { title: 'No notifications', text: "You're all caught up!" }
}
