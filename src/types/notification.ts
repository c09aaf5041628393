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

export interface NotificationPage {
  data: Notification[]
  meta: PageMeta & { unread_count: number }
}
