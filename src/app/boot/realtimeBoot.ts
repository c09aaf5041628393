import { Notify, type QNotifyCreateOptions } from 'quasar'
import { watch } from 'vue'
import type { Router } from 'vue-router'
import { logFailure } from '@/shared/answers/failures'
import { useAuthStore } from '@/stores/authStore'
import { useNotificationStore } from '@/stores/notificationStore'
import type { Notification, NotificationChannel } from '@/types/notification'
import { connectRealtime, disconnectRealtime } from '../realtime'

const EVENT = '.notification.created'
const PUBLIC_CHANNELS: NotificationChannel[] = ['bot', 'trade', 'market', 'announcement']

const LOOKS: Record<NotificationChannel, { icon: string; color: string }> = {
  bot: { icon: 'precision_manufacturing', color: 'primary' },
  trade: { icon: 'trending_up', color: 'positive' },
  market: { icon: 'show_chart', color: 'info' },
  announcement: { icon: 'campaign', color: 'warning' },
}
const OTHER_LOOK = { icon: 'notifications', color: 'primary' }

const LIST = '/notifications'
type Way = Pick<Router, 'currentRoute' | 'push'>

/**
 * Opens the list of notifications, or scrolls it to the newest one where it is open already. To load the page anew would
 * break off the request of a step under way.
 */
function openList(router: Way): void {
  const isOpen = router.currentRoute.value.path === LIST
  void router.push({ path: LIST, force: isOpen, replace: isOpen })
}

/**
 * Tells how a notification pops up. Several at once show as one, the newest, with their number; announcements are
 * grouped apart from the others.
 */
export function toastOf(notification: Notification, router: Way): QNotifyCreateOptions {
  const isAnnouncement = notification.channel_type === 'announcement'
  return {
    type: isAnnouncement ? 'warning' : 'info',
    message: notification.title,
    caption: notification.message,
    ...(LOOKS[notification.channel_type] ?? OTHER_LOOK),
    textColor: 'white',
    html: false,
    position: 'top-right',
    group: isAnnouncement ? 'announcement' : 'notification',
    timeout: isAnnouncement ? 8000 : 5000,
    multiLine: false,
    actions: [
      { label: 'View', color: 'white', handler: () => openList(router) },
      { icon: 'close', color: 'white', round: true, dense: true, 'aria-label': 'Dismiss' },
    ],
    badgeColor: 'negative',
    badgePosition: 'top-right',
    classes: isAnnouncement ? 'announcement-toast' : '',
  }
}

function receiveNotification(notification: Notification, router: Way): void {
  const store = useNotificationStore()
  store.addNotification(notification)
  void store.fetchUnreadCount()
  if (!notification.is_read) Notify.create(toastOf(notification, router))
}

/** Opens the connection for the signed-in user and listens for notifications. */
async function initializeRealtime(router: Way): Promise<void> {
  const auth = useAuthStore()
  const userId = auth.user.id
  if (!auth.accessToken || !userId) return
  const { default: Pusher } = await import('pusher-js')
  if (!auth.accessToken || auth.user.id !== userId) return

  const client = connectRealtime(Pusher, () => auth.accessToken)
  const receive = ({ notification }: { notification: Notification }) => receiveNotification(notification, router)
  client.private(`user.${userId}`).listen(EVENT, receive)
  for (const channel of PUBLIC_CHANNELS) client.channel(`notifications.${channel}`).listen(EVENT, receive)
  console.info('[Realtime] Connection set up')
}

/**
 * Keeps one connection while somebody is signed in. Another user gets a new one, so that nobody receives what is meant
 * for the user before.
 */
export function realtimeBoot(router: Way): void {
  const auth = useAuthStore()
  watch(
    () => (auth.accessToken && auth.user.id ? String(auth.user.id) : ''),
    (userId) => {
      disconnectRealtime()
      if (userId)
        initializeRealtime(router).catch((error: unknown) => logFailure(error, '[Realtime] Failed to connect:'))
    },
    { immediate: true, flush: 'sync' },
  )
}
