import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { useChannel } from '@/app/useChannel'
import { useAuthStore } from '@/stores/authStore'
import { fakeService } from '@/testing/fakeService'
import NotificationBell from './NotificationBell.vue'

vi.mock('@/app/useChannel', () => ({ useChannel: vi.fn() }))

afterEach(() => vi.useRealTimers())

it.each([
  ['at once, when the first load is fresh', 500, 0],
  ['late', 20_000, 1],
])('asks for what nobody told before its channel opened %s, and after each break', async (_, delay, loads) => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  Object.assign(useAuthStore(), { accessToken: 'T', user: { id: 7 } })
  const sent = fakeService(({ path }) => (path.endsWith('count') ? { unread_count: 1 } : { data: [] }))
  const stubs = { QBtn: true, QIcon: true }
  const bell = mount(NotificationBell, { global: { stubs } })
  const [names, , options] = vi.mocked(useChannel).mock.lastCall ?? []
  expect(names?.()).toBe('user.7')
  const counted = async () => {
    await flushPromises()
    return sent.splice(0).filter(({ path }) => path.endsWith('count')).length
  }
  expect(await counted()).toBe(1)
  vi.advanceTimersByTime(delay)
  options?.joined?.('user.7')
  expect(await counted()).toBe(loads)
  vi.advanceTimersByTime(500)
  options?.joined?.('user.7')
  expect(await counted()).toBe(1)
  bell.unmount()
})
