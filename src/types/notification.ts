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
  /** Details; `type` tells how to present them. */
  data: (Record<string, unknown> & { type?: string }) | null
}

/** What staff publish: to everybody, or to those chosen. */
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
