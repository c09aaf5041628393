import type { ActionAnswer } from '../../api'
import type { Notification, NotificationChannel, NotificationPage } from '../../notification'
import type { Data } from '../answers'

interface NotificationQuery {
  per_page?: number
  page?: number
  channel_type?: NotificationChannel
}

type Notice = Pick<Notification, 'title' | 'message'> & { is_pinned?: boolean }
type NewNotice = Notice & Pick<Notification, 'channel_type'>
type SentAnswer = ActionAnswer & { sent_count?: number }

export interface NotificationPaths {
  'GET /notifications': (query: NotificationQuery) => Partial<NotificationPage>
  'GET /notifications/unread-count': () => { unread_count?: number }
  'POST /notifications/mark-all-read': () => ActionAnswer
  'GET /notifications/:id': () => Data<Notification>
  'POST /notifications/:id/mark-read': () => { notification?: Pick<Notification, 'read_at'> }
  'DELETE /notifications/:id': () => ActionAnswer
}

export interface AdminNotificationPaths {
  'POST /admin/notifications/public': (notice: NewNotice) => SentAnswer
  'POST /admin/notifications/users': (notice: NewNotice & { user_ids: number[] }) => SentAnswer
  'PUT /admin/notifications/:id': (change: Notice) => ActionAnswer
  'POST /admin/notifications/:id/pin': () => ActionAnswer
  'POST /admin/notifications/:id/unpin': () => ActionAnswer
  'POST /admin/notifications/:id/republish': () => SentAnswer
  'DELETE /admin/notifications/:id': () => ActionAnswer
}
