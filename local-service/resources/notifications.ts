import type { Notification } from '@/types/notification'
import type { NotificationPaths } from '@/types/remote/paths/notifications'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import { noticeFor, publishedFor } from '../world/publishedNotices'
import { pageOf, selected } from './lists'

/** A notification as one reader sees it, whether it was written for this reader or for many. */
interface Held {
  shown: Notification
  read: (at: string) => void
  drop: () => void
}

function heldBy({ world, user }: Call): Held[] {
  const own = world.notifications.filter(({ userId }) => userId === user.id)
  return [
    ...own.map((shown) => ({
      shown,
      read: (read_at: string) => void Object.assign(shown, { is_read: true, read_at }),
      drop: () => void world.notifications.splice(world.notifications.indexOf(shown), 1),
    })),
    ...publishedFor(world, user.id).map((notice) => ({
      shown: noticeFor(notice, user.id),
      read: (at: string) => void notice.readAt.set(user.id, at),
      drop: () => void notice.droppedBy.add(user.id),
    })),
  ].sort((one, other) => other.shown.id - one.shown.id)
}

const shownTo = (call: Call) => heldBy(call).map(({ shown }) => shown)
const unread = (notifications: Notification[]) => notifications.filter((notification) => !notification.is_read)

function find(call: Call, id: string): Held {
  const found = heldBy(call).find(({ shown }) => String(shown.id) === id)
  if (!found) throw notFound('Notification')
  return found
}

function markRead({ world }: Call, held: Held[]): void {
  const now = new Date(world.now()).toISOString()
  for (const { shown, read } of held) if (!shown.is_read) read(now)
}

export const notificationPaths: ServesPaths<keyof NotificationPaths> = {
  'GET /notifications': (call) => {
    const all = shownTo(call)
    const found = selected(all, call.args, { filters: { channel_type: (one, value) => one.channel_type === value } })
    const { data, meta } = pageOf(found, call.args, 100)
    return { data, meta: { ...meta, unread_count: unread(all).length } }
  },
  'GET /notifications/unread-count': (call) => ({ unread_count: unread(shownTo(call)).length }),
  'POST /notifications/mark-all-read': (call) => {
    markRead(call, heldBy(call))
    return { success: true }
  },
  'GET /notifications/:id': (call) => ({ data: find(call, call.at.id).shown }),
  'POST /notifications/:id/mark-read': (call) => {
    markRead(call, [find(call, call.at.id)])
    return { notification: find(call, call.at.id).shown }
  },
  'DELETE /notifications/:id': (call) => {
    find(call, call.at.id).drop()
    return { success: true }
  },
}
