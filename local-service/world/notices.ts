import type { Notification } from '@/types/notification'
import type { World } from './world'

type Notice = Pick<Notification, 'title' | 'message' | 'channel_type'> & Partial<Notification>

export function notify(world: World, userId: number, notice: Notice): Notification {
  const notification: Notification = {
    id: world.nextId(),
    is_read: false,
    read_at: null,
    is_pinned: false,
    created_at: new Date(world.now()).toISOString(),
    data: { type: 'regular' },
    ...notice,
  }
  world.notifications.unshift({ ...notification, userId })
  world.tell(`private-user.${userId}`, 'notification.created', () => ({ notification }))
  return notification
}
