import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService, type SentRequest } from '@/testing/fakeService'
import type { Notification, NotificationChannel } from '@/types/notification'
import { useNotificationStore } from './notificationStore'
import { forgetUserData } from './userData'

const one = (id: number, change: Partial<Notification> = {}): Notification => ({
  id,
  title: `Notice ${id}`,
  message: '',
  channel_type: 'market',
  is_read: false,
  read_at: null,
  is_pinned: false,
  created_at: '2025-01-03T10:00:00+05:30',
  data: null,
  ...change,
})

const page = (data: Notification[], unread_count: number, current_page = 1) => ({
  data,
  meta: { current_page, last_page: 3, per_page: 50, total: 120, unread_count },
})

const lines = (sent: SentRequest[]) => sent.map(({ verb, path }) => `${verb} ${path}`)

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

describe('the list', () => {
  it('puts further pages behind the first, with the count and the paging', async () => {
    const store = useNotificationStore()
    const sent = fakeService(({ params }) => {
      const { page: asked = 1 } = params as { page?: number }
      return page([one(asked), one(asked + 1)], 7, asked)
    })
    await store.fetchNotifications({ per_page: 50 })
    await store.fetchNotifications({ per_page: 50, page: 2 })

    expect(sent.map(({ params }) => params)).toEqual([{ per_page: 50 }, { per_page: 50, page: 2 }])
    expect(store.notifications.map(({ id }) => id)).toEqual([1, 2, 3])
    expect(store.unreadCount).toBe(7)
    expect(store.pagination).toEqual({ current_page: 2, last_page: 3, per_page: 50, total: 120 })
    expect(store.loading).toBe(false)
  })

  it('outlives a failure', async () => {
    const store = useNotificationStore()
    store.notifications = [one(1)]
    store.unreadCount = 1
    fakeService(() => new Refusal(500))
    expect(await store.fetchNotifications()).toBe(false)
    expect(await store.fetchUnreadCount()).toBe(1)
    expect(store).toMatchObject({ notifications: [{ id: 1 }], unreadCount: 1, loading: false })
  })

  it('keeps the newest of two overlapping answers', async () => {
    const store = useNotificationStore()
    const slow = deferred<unknown>()
    fakeService(({ params }) => ((params as { per_page: number }).per_page === 10 ? slow.promise : page([one(2)], 2)))
    const older = store.fetchNotifications({ per_page: 10 })
    await store.fetchNotifications({ per_page: 50 })
    expect(store.loading).toBe(true)
    slow.resolve(page([one(1)], 1))
    await older
    expect(store.notifications.map(({ id }) => id)).toEqual([2])
    expect(store).toMatchObject({ unreadCount: 2, loading: false })
  })

  it('has its count from the first answer that tells one, and then from the newest request', async () => {
    const store = useNotificationStore()
    const count = deferred<unknown>()
    fakeService(({ path }) => (path.endsWith('/unread-count') ? count.promise : page([one(1)], 7)))
    const list = store.fetchNotifications()
    const asked = store.fetchUnreadCount()
    expect(store.isUnreadCountKnown).toBe(false)
    await list
    expect(store).toMatchObject({ unreadCount: 7, isUnreadCountKnown: true })
    const later = store.fetchUnreadCount()
    await store.fetchNotifications()
    count.resolve({ unread_count: 5 })
    await Promise.all([asked, later])
    expect(store.unreadCount).toBe(7)

    store.resetStore()
    fakeService(() => ({ data: [one(1)], meta: { current_page: 1 } }))
    await store.fetchNotifications()
    expect(store.isUnreadCountKnown).toBe(false)
  })

  it('takes in the newest few without losing its place, whichever answer comes first', async () => {
    const store = useNotificationStore()
    const list = deferred<unknown>()
    const latest = { ...page([one(9), one(2, { is_read: true })], 3), meta: { ...page([], 3).meta, per_page: 10 } }
    fakeService(({ params }) => ((params as { per_page: number }).per_page === 50 ? list.promise : latest))
    const asked = store.fetchNotifications({ per_page: 50 })
    await store.fetchLatest()
    expect(store.pagination).toMatchObject({ per_page: 10 })
    list.resolve(page([one(2), one(1)], 3, 1))
    await asked
    await store.fetchLatest()
    expect(store.notifications.map(({ id, is_read }) => [id, is_read])).toEqual([
      [9, false],
      [2, true],
      [1, false],
    ])
    expect(store.pagination).toMatchObject({ per_page: 50, current_page: 1 })
  })

  it('takes nothing from a session that has ended, nor waits for it, and is emptied with it', async () => {
    const store = useNotificationStore()
    store.notifications = [one(1)]
    const slow = deferred<unknown>()
    fakeService(() => slow.promise)
    const asked = [store.fetchNotifications(), store.fetchUnreadCount()]
    endSession()
    fakeService(() => page([one(1)], 0))
    await store.fetchNotifications()
    expect(store.loading).toBe(false)
    slow.resolve({ ...page([one(9)], 5), unread_count: 5 })
    await Promise.all(asked)
    expect(store.notifications.map(({ id }) => id)).toEqual([1])
    expect(store.unreadCount).toBe(0)
    forgetUserData('signed-out')
    expect(store.notifications).toEqual([])
  })
})

describe('reading and deleting', () => {
  it.each([
    { what: 'a held one', id: 1, unread: 4, isRead: true },
    { what: 'one that is read already', id: 2, unread: 5, isRead: true },
    { what: 'one that is not held', id: 9, unread: 5, isRead: undefined },
  ])('marks $what', async ({ id, unread, isRead }) => {
    const store = useNotificationStore()
    store.notifications = [one(1), one(2, { is_read: true })]
    store.unreadCount = 5
    const sent = fakeService(() => ({ notification: { read_at: 'now' } }))
    await store.markAsRead(id)
    expect(lines(sent)).toEqual([`post /v1/notifications/${id}/mark-read`])
    expect(sent[0]?.body).toEqual({})
    expect(store.unreadCount).toBe(unread)
    expect(store.notifications.find((held) => held.id === id)?.is_read).toBe(isRead)
  })

  it('counts right, whether or not an answer that was on its way knows of what was read meanwhile', async () => {
    const store = useNotificationStore()
    store.notifications = [one(1), one(2)]
    store.unreadCount = 2
    const count = deferred<unknown>()
    const marked = deferred<unknown>()
    fakeService(({ path }) => {
      if (path.endsWith('/unread-count')) return count.promise
      return path.endsWith('/mark-read') ? marked.promise : page([one(1, { is_read: true }), one(2)], 1)
    })
    const counting = store.fetchUnreadCount()
    const marking = store.markAsRead(1)
    count.resolve({ unread_count: 1 })
    await counting
    marked.resolve({})
    await marking
    expect(store.unreadCount).toBe(1)
    await expect.poll(() => store.pagination).not.toBeNull()
    expect(store.unreadCount).toBe(1)
  })

  it('marks all', async () => {
    const store = useNotificationStore()
    store.notifications = [one(1), one(2)]
    store.unreadCount = 40
    fakeService(() => ({}))
    await store.markAllAsRead()
    expect(store.unreadNotifications).toEqual([])
    expect(store.unreadCount).toBe(0)
  })

  it.each([new Refusal(500), { success: false }])('changes nothing when the service refuses', async (answer) => {
    const store = useNotificationStore()
    store.notifications = [one(1)]
    store.unreadCount = 1
    fakeService(() => answer)
    expect(await store.markAsRead(1)).toBe(false)
    expect(await store.markAllAsRead()).toBe(false)
    await expect(store.deleteNotification(1)).rejects.toThrow('Failed to delete notification')
    expect(store.unreadNotifications).toHaveLength(1)
    expect(store.unreadCount).toBe(1)
  })

  it('deletes, never counting below zero, and tells why it could not', async () => {
    const store = useNotificationStore()
    store.notifications = [one(1), one(2)]
    const sent = fakeService(({ path }) => (path.endsWith('/2') ? new Refusal(403, { message: 'Pinned' }) : {}))
    expect(await store.deleteNotification(1)).toBe(true)
    await expect(store.deleteNotification(2)).rejects.toThrow('Pinned')
    expect(lines(sent)).toEqual(['delete /v1/notifications/1', 'delete /v1/notifications/2'])
    expect(store.notifications.map(({ id }) => id)).toEqual([2])
    expect(store.unreadCount).toBe(0)
  })

  it('keeps a deleted one away, though older answers still hold it', async () => {
    const store = useNotificationStore()
    const read = one(1, { is_read: true })
    store.notifications = [read]
    const older = deferred<unknown>()
    fakeService(({ verb }) => (verb === 'delete' ? {} : older.promise))
    const loading = Promise.all([store.fetchLatest(), store.fetchNotifications({ per_page: 50 })])
    await store.deleteNotification(1)
    older.resolve(page([read], 0))
    await loading
    expect(store.notifications).toEqual([])
  })
})

describe('a pushed notification', () => {
  it.each<{ channel_type: NotificationChannel; data: Notification['data']; asked: number }>([
    { channel_type: 'trade', data: null, asked: 1 },
    { channel_type: 'bot', data: null, asked: 1 },
    { channel_type: 'trade', data: { type: 'regular' }, asked: 0 },
    { channel_type: 'market', data: null, asked: 0 },
  ])('about $channel_type with $data asks $asked times for its details', async ({ asked, ...change }) => {
    const store = useNotificationStore()
    store.notifications = [one(1)]
    const sent = fakeService(() => ({ data: { id: 5, data: { pnl: 12 } } }))
    store.addNotification(one(5, change))
    expect(store.notifications.map(({ id }) => id)).toEqual([5, 1])
    expect(store.unreadCount).toBe(1)
    await expect.poll(() => lines(sent)).toEqual(Array(asked).fill('get /v1/notifications/5'))
    if (!asked) return
    await expect.poll(() => store.notifications[0]?.data).toEqual({ pnl: 12 })
    expect(store.notifications[0]?.title).toBe('Notice 5')
  })

  it('replaces the held one without counting again', () => {
    const store = useNotificationStore()
    store.addNotification(one(5))
    store.addNotification(one(5, { title: 'Changed' }))
    expect(store.notifications.map(({ title }) => title)).toEqual(['Changed'])
    expect(store.unreadCount).toBe(1)
  })
})
