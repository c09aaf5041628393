import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { activityBoot } from '@/app/boot/activityBoot'
import { Refusal, fakeService } from '@/testing/fakeService'
import type { SessionUser } from '@/types/session'
import { useActivityStore } from './activityStore'
import { useAuthStore } from './authStore'

const person = (id: number) => ({ id, name: '', role: 5 }) as SessionUser

function watchFetch() {
  const request = vi.fn<typeof fetch>().mockRejectedValue(new Error('offline'))
  vi.stubGlobal('fetch', request)
  return request
}

beforeEach(() => {
  sessionStorage.clear()
  localStorage.clear()
  setActivePinia(createPinia())
})

test('a timed batch takes the queue with it, and a failed one is dropped', async () => {
  vi.useFakeTimers()
  const activity = useActivityStore()
  const sent = fakeService(() => new Refusal(500))
  activity.startFlushInterval()
  await vi.advanceTimersByTimeAsync(1_800_000)
  expect(sent).toHaveLength(0)
  activity.track('page_view', '/bots')
  await vi.advanceTimersByTimeAsync(1_800_000)
  activity.stopFlushInterval()
  vi.useRealTimers()
  expect(sent).toHaveLength(1)
  expect(sent[0]).toMatchObject({
    path: '/v1/user-activities/batch',
    body: { activities: [{ type: 'page_view', path: '/bots', data: null, session_id: activity.sessionId }] },
  })
  expect(activity.count).toBe(0)
})

test.each([
  ['pagehide', []],
  ['beforeunload', ['pagehide']],
])('leaving the page sends what is queued in one request that outlives it, at %s', (first, later) => {
  const request = watchFetch()
  useAuthStore().storeToken('T', person(7))
  activityBoot()
  const activity = useActivityStore()
  for (const path of ['/a', '/b', '/c']) activity.track('page_view', path)
  for (const leaving of [first, ...later]) window.dispatchEvent(new Event(leaving))
  expect(request).toHaveBeenCalledOnce()
  const [address, options] = request.mock.calls[0] as [string, RequestInit]
  expect(address).toMatch(/\/api\/v1\/user-activities\/batch$/)
  expect(options).toMatchObject({ keepalive: true, credentials: 'include', headers: { Authorization: 'Bearer T' } })
  expect((JSON.parse(String(options.body)) as { activities: unknown[] }).activities).toHaveLength(3)
  expect(activity.count).toBe(0)
})

test.each([
  ['signs out', () => useAuthStore().clearToken()],
  ['gives way to another', () => useAuthStore().storeToken('B', person(8))],
  ['gives way to another in another tab', () => localStorage.setItem('auth_token', 'B')],
])('the screens of somebody who %s are sent with their own token', async (_, change) => {
  const request = watchFetch()
  const sent = fakeService(() => ({}))
  useAuthStore().storeToken('A', person(7))
  const activity = useActivityStore()
  activity.track('page_view', '/bots')
  change()
  await activity.flush()
  expect(request).toHaveBeenCalledOnce()
  expect(request.mock.calls[0]?.[1]?.headers).toMatchObject({ Authorization: 'Bearer A' })
  expect(sent.length).toBe(0)
  expect(activity.count).toBe(0)
})

test('a visit keeps its id over a reload', () => {
  const { sessionId } = useActivityStore()
  setActivePinia(createPinia())
  expect(useActivityStore().sessionId).toBe(sessionId)
})
