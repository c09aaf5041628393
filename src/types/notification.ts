import type { PageMeta } from './api'

export type NotificationChannel = 'bot' | 'trade' | 'market' | 'announcement'

export interface Notification {
  id: number
  title: string
  message: string
  channel_type: NotificationChannel
  channel_name?: string
  is_read: boolean
  read_at: string | null
  is_pinned: boolean
  created_at: string
  /** Further details. Their `type` decides how they are shown. */
  data: (Record<string, unknown> & { type?: string }) | null
}

/** A notification that staff send to all users or to some. */
export interface NotificationSend {
  channel_type: NotificationChannel
  title: string
  message: string
  target_type: 'all' | 'users'
  user_ids: number[]
  is_pinned: boolean
}

export interface NotificationPage {
  data: Notification[]
  meta: PageMeta & { unread_count: number }
}
