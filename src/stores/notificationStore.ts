import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { pathCall } from '@/app/pathCall'
import { failureBody, failureStatus, logFailure } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import { sharedAnswers } from '@/shared/loads/sharedAnswers'
import type { PageMeta } from '@/types/api'
import type { Notification, NotificationChannel, NotificationPage } from '@/types/notification'
import { busyFlag } from './busyFlag'
import { holdsUserData } from './userData'

/** How many notifications the header's bell asks for. */
const LATEST = 10

type Paging = Pick<PageMeta, 'current_page' | 'last_page' | 'per_page' | 'total'>

interface PageQuery {
  per_page?: number
  page?: number
}

export const useNotificationStore = defineStore('notificationStore', () => {
  /** The notifications held here. Newly pushed ones are put in front. */
  const notifications = ref<Notification[]>([])
  /** The number that the service counts, since most unread notifications are not held here. */
  const unreadCount = ref(0)
  const isUnreadCountKnown = ref(false)
  const loading = ref(false)
  const pagination = ref<Paging | null>(null)

  const whileLoading = busyFlag(loading)
  const newestList = newestOnly()
  const newestLatest = newestOnly()
  const newestCount = newestOnly()
  /** How many times the number of unread notifications was asked for, and how many of these have no answer yet. */
  const counts = { asked: 0, underWay: 0 }

  const unreadNotifications = computed(() => notifications.value.filter((held) => !held.is_read))
  const readNotifications = computed(() => notifications.value.filter((held) => held.is_read))
  const notificationsByChannel = (channel: NotificationChannel) =>
    notifications.value.filter((held) => held.channel_type === channel)

  /** The ids of deleted notifications, which an answer that was on its way meanwhile may hold yet. */
  const deleted = new Set<number>()
  const rowsOf = ({ data }: Partial<NotificationPage>) => recordsOf(data).filter(({ id }) => !deleted.has(id))

  const heldOne = (id: number) => notifications.value.find((held) => held.id === id)

  function keepCount(count: number): void {
    unreadCount.value = count
    isUnreadCountKnown.value = true
  }

  /**
   * Begins a request whose answer tells the number of unread notifications. Returns the function that takes this number
   * in: that of the newest request counts, or that of any request while none is known.
   */
  function beginCount(): (count?: number | null) => void {
    const isNewest = newestCount()
    const sameSession = sessionGuard()
    counts.asked += 1
    counts.underWay += 1
    return (count) => {
      counts.underWay -= 1
      if (typeof count !== 'number') return
      if (isNewest() || (sameSession() && !isUnreadCountKnown.value)) keepCount(count)
    }
  }

  /**
   * Begins a step after which one notification less is unread. Returns the function that counts it off once the step has
   * succeeded. Nobody can tell whether an answer that was on its way meanwhile knows of the step: then the newest are
   * loaded anew, with their number.
   */
  function beginStep(): () => void {
    const { asked, underWay } = counts
    return () => {
      if (!underWay && asked === counts.asked) unreadCount.value = Math.max(0, unreadCount.value - 1)
      else void fetchLatest()
    }
  }

  async function askPage(query: PageQuery): Promise<Partial<NotificationPage> | false> {
    const tellCount = beginCount()
    let count: number | undefined
    try {
      const page = await pathCall('GET /notifications', { query })
      if (!page) {
        console.error('Invalid response structure')
        return false
      }
      count = page.meta?.unread_count
      return page
    } catch (error) {
      logFailure(error, 'Error fetching notifications:')
      return false
    } finally {
      tellCount(count)
    }
  }

  const heldExcept = (rows: Notification[]) => {
    const ids = new Set(rows.map(({ id }) => id))
    return notifications.value.filter(({ id }) => !ids.has(id))
  }

  function keepPaging({ meta }: Partial<NotificationPage>): void {
    pagination.value = {
      current_page: meta?.current_page ?? 1,
      last_page: meta?.last_page ?? 1,
      per_page: meta?.per_page ?? LATEST,
      total: meta?.total ?? 0,
    }
  }

  /** Loads a page. The first one replaces the held notifications, each further one is put behind them. */
  function fetchNotifications(params: PageQuery = {}): Promise<Partial<NotificationPage> | false> {
    const isNewest = newestList()
    return whileLoading(async () => {
      const page = await askPage(params)
      if (!page || !isNewest()) return page
      const rows = rowsOf(page)
      notifications.value = (params.page ?? 1) > 1 ? [...heldExcept(rows), ...rows] : rows
      keepPaging(page)
      return page
    })
  }

  /**
   * Loads the newest few. A longer list takes them in and keeps its own paging, since it would have a gap otherwise.
   */
  async function fetchLatest(): Promise<void> {
    const isNewest = newestLatest()
    const page = await askPage({ per_page: LATEST })
    if (!page || !isNewest()) return
    const rows = rowsOf(page)
    const isLonger = (pagination.value?.per_page ?? 0) > LATEST
    notifications.value = isLonger ? [...rows, ...heldExcept(rows)] : rows
    if (!isLonger) keepPaging(page)
  }

  async function fetchUnreadCount(): Promise<number> {
    const tellCount = beginCount()
    tellCount(await askUnreadCount())
    return unreadCount.value
  }

  async function markAsRead(id: number) {
    const sameSession = sessionGuard()
    const countOff = beginStep()
    try {
      const answer = await pathCall('POST /notifications/:id/mark-read', { at: { id } })
      const held = heldOne(id)
      if (held && sameSession()) {
        if (!held.is_read) countOff()
        held.is_read = true
        held.read_at = answer.notification?.read_at ?? null
      }
      return answer
    } catch (error) {
      logFailure(error, 'Error marking notification as read:')
      return false
    }
  }

  async function markAllAsRead() {
    const sameSession = sessionGuard()
    try {
      const answer = await pathCall('POST /notifications/mark-all-read')
      if (sameSession()) {
        for (const held of notifications.value) held.is_read = true
        keepCount(0)
        // An answer that is still on its way may be older.
        if (counts.underWay) void fetchLatest()
      }
      return answer
    } catch (error) {
      logFailure(error, 'Error marking all notifications as read:')
      return false
    }
  }

  async function deleteNotification(id: number): Promise<true> {
    const sameSession = sessionGuard()
    const countOff = beginStep()
    try {
      await pathCall('DELETE /notifications/:id', { at: { id } })
    } catch (error) {
      logFailure(error, 'Error deleting notification:')
      // Another device has deleted it first, which is just what was asked for.
      if (failureStatus(error) !== 404)
        throw new Error(failureBody(error)?.message || 'Failed to delete notification', { cause: error })
    }
    if (sameSession()) deleted.add(id)
    const held = heldOne(id)
    if (held && sameSession()) {
      notifications.value = notifications.value.filter((other) => other.id !== id)
      if (!held.is_read) countOff()
    }
    return true
  }

  /**
   * Takes in a pushed notification. One about a bot or a trade may come without its details, which are then asked for.
   */
  function addNotification(notification: Notification): void {
    const place = notifications.value.findIndex((held) => held.id === notification.id)
    if (place >= 0) {
      notifications.value[place] = notification
      return
    }
    notifications.value.unshift(notification)
    if (!notification.is_read) unreadCount.value += 1
    const hasDetails = notification.channel_type === 'bot' || notification.channel_type === 'trade'
    if (hasDetails && !notification.data) void fetchNotification(notification.id)
  }

  async function fetchNotification(id: number): Promise<boolean> {
    const sameSession = sessionGuard()
    try {
      const answer = await pathCall('GET /notifications/:id', { at: { id } })
      const held = heldOne(id)
      if (!answer?.data) return false
      if (held && sameSession()) Object.assign(held, answer.data)
      return true
    } catch (error) {
      logFailure(error, 'Error fetching notification:')
      return false
    }
  }

  function resetStore(): void {
    notifications.value = []
    unreadCount.value = 0
    isUnreadCountKnown.value = false
    loading.value = false
    pagination.value = null
    deleted.clear()
  }

  holdsUserData(resetStore)

  return {
    notifications,
    unreadCount,
    isUnreadCountKnown,
    loading,
    pagination,
    unreadNotifications,
    readNotifications,
    notificationsByChannel,
    fetchNotifications,
    fetchLatest,
    fetchUnreadCount,
    markAsRead,
    markAllAsRead,
    deleteNotification,
    addNotification,
    fetchNotification,
    resetStore,
  }
})

/** Asks for the number of unread notifications. Null means that it is unknown, not zero. */
const askUnreadCount = sharedAnswers(async (): Promise<number | null> => {
  try {
    const answer = await pathCall('GET /notifications/unread-count')
    if (answer) return answer.unread_count ?? 0
    console.error('Invalid response structure for unread count')
  } catch (error) {
    logFailure(error, 'Error fetching unread count:')
  }
  return null
})
