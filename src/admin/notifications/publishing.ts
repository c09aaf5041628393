import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import type { Tone } from '@/shared/formats/tones'
import type { Field, FieldOption } from '@/shared/forms/fields'
import type { Notification, NotificationChannel, NotificationSend } from '@/types/notification'

interface ChannelLook {
  label: string
  icon: string
  tone: Tone
}

const CHANNELS: Record<NotificationChannel, ChannelLook> = {
  announcement: { label: 'Announcement', icon: 'campaign', tone: 'warn' },
  bot: { label: 'Bot', icon: 'precision_manufacturing', tone: 'accent' },
  trade: { label: 'Trade', icon: 'trending_up', tone: 'profit' },
  market: { label: 'Market', icon: 'show_chart', tone: 'info' },
}
const OTHER: ChannelLook = { label: '', icon: 'notifications', tone: 'neutral' }

export const lookOf = ({ channel_type }: Notification) => CHANNELS[channel_type] ?? OTHER

const required = (text: string) => [(value: unknown) => Boolean(value) || text]

export const FIELDS = {
  channel_type: {
    name: 'channel_type',
    label: 'Channel Type',
    options: Object.entries(CHANNELS).map(([value, { label }]): FieldOption => ({ value, label })),
    rules: required('Channel type is required'),
  },
  title: { name: 'title', label: 'Title', max: 255, counter: true, rules: required('Title is required') },
  message: { name: 'message', label: 'Message', kind: 'textarea', rows: 4, rules: required('Message is required') },
  target_type: {
    name: 'target_type',
    label: 'Target',
    options: [
      { value: 'all', label: 'All Users (Public Channel)' },
      { value: 'users', label: 'Specific Users' },
    ],
  },
} satisfies Record<string, Field>

export const emptySend = (): NotificationSend => ({
  channel_type: 'announcement',
  title: '',
  message: '',
  target_type: 'all',
  user_ids: [],
  is_pinned: false,
})

export const isComplete = ({ channel_type, title, message, target_type, user_ids }: NotificationSend) =>
  Boolean(channel_type && title && message) && (target_type === 'all' || user_ids.length > 0)

/** Sends a notification to everybody or to chosen users. Only announcements can be pinned. */
export function publish({ target_type, user_ids, is_pinned, ...notice }: NotificationSend) {
  const isPinned = is_pinned && notice.channel_type === 'announcement'
  const body = { ...notice, ...(isPinned && { is_pinned: true }) }
  return target_type === 'all'
    ? pathCall('POST /admin/notifications/public', { body })
    : pathCall('POST /admin/notifications/users', { body: { ...body, user_ids } })
}

export const sentText = ({ target_type, user_ids }: NotificationSend) =>
  target_type === 'all' ? 'Notification sent to all users' : `Notification sent to ${user_ids.length} user(s)`

export async function fetchAnnouncements(): Promise<Notification[]> {
  const query = { channel_type: 'announcement', per_page: 20 } as const
  return recordsOf((await pathCall('GET /notifications', { query }))?.data)
}

type NoticeChange = Pick<Notification, 'title' | 'message' | 'is_pinned'>

/** The fields of a published notification that can still be changed. */
export const formOf = ({ title, message, is_pinned }: Notification): NoticeChange => ({
  title,
  message,
  is_pinned: Boolean(is_pinned),
})

export async function fetchNotice(id: number): Promise<Notification> {
  const { data } = await pathCall('GET /notifications/:id', { at: { id } })
  if (!data) throw new Error('The answer holds no notification')
  return data
}

export const change = (id: number, body: NoticeChange) => pathCall('PUT /admin/notifications/:id', { at: { id }, body })

export type PinTurn = 'pin' | 'unpin'

export const turnPin = ({ id }: Notification, turn: PinTurn) =>
  pathCall(`POST /admin/notifications/:id/${turn}`, { at: { id } })

export const republish = ({ id }: Notification) => pathCall('POST /admin/notifications/:id/republish', { at: { id } })

export const remove = ({ id }: Notification) => pathCall('DELETE /admin/notifications/:id', { at: { id } })
