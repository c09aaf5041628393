import { enableAutoUnmount, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, reactive, ref } from 'vue'
import { offAppResume, onAppResume } from '@/app/appResumer'
import { oldestData } from '@/shared/loads/dataAge'
import { deferred } from '@/testing/deferred'
import { showPage } from '@/testing/showPage'
import { useAuthStore } from './authStore'
import { useSettingsStore } from './settingsStore'
import { useAutoRefresh } from './useAutoRefresh'

const route = reactive({ path: '/bots' })
vi.mock('vue-router', () => ({ useRoute: () => route }))
vi.mock('@/app/appResumer', () => ({ onAppResume: vi.fn(), offAppResume: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  vi.mocked(onAppResume).mockReset()
  localStorage.setItem('app_settings', '{"autoRefreshEnabled":true,"autoRefreshInterval":5}')
  route.path = '/bots'
  setActivePinia(createPinia())
})

enableAutoUnmount(afterEach)

afterEach(() => {
  showPage('visible')
  vi.useRealTimers()
})

function open(refresh: () => unknown = () => undefined) {
  const isMarketOpen = ref(true)
  const load = vi.fn(refresh)
  let start: () => void = () => undefined
  const screen = mount({
    setup() {
      start = useAutoRefresh(load, { isMarketOpen: () => isMarketOpen.value }).start
      return () => null
    },
  })
  return { screen, load, isMarketOpen, start: () => start() }
}

it('refreshes at the interval once started, and never twice at a time', async () => {
  const slow = deferred<void>()
  const { load, start } = open(() => slow.promise)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(load).not.toHaveBeenCalled()
  start()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(load).toHaveBeenCalledTimes(1)
  slow.resolve()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(load).toHaveBeenCalledTimes(2)
})

it('goes on after a failed refresh', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { load, start } = open(() => Promise.reject(new Error('Offline')))
  start()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(load).toHaveBeenCalledTimes(2)
  expect(log).toHaveBeenCalledTimes(2)
})

it('lets a load that hangs hold up only itself, and says how old its figures are', async () => {
  const quick = vi.fn()
  const hanging = vi.fn(() => new Promise(() => undefined))
  const begin = Date.now()
  let start = () => {}
  mount({
    setup() {
      start = useAutoRefresh([quick, hanging], { isMarketOpen: () => true }).start
      return () => null
    },
  })
  start()
  await vi.advanceTimersByTimeAsync(40_000)
  expect([quick, hanging].map((load) => load.mock.calls.length)).toEqual([8, 1])
  expect(oldestData.value).toEqual({ updatedAt: begin, lateAt: begin + 15_000 })
  hanging.mockResolvedValue(undefined)
  await vi.advanceTimersByTimeAsync(5_000)
  expect(oldestData.value?.updatedAt).toBe(Date.now())
})

it.each<{
  reason: string
  stop: (opened: ReturnType<typeof open>) => void
  resume?: (opened: ReturnType<typeof open>) => void
}>([
  {
    reason: 'the market is closed',
    stop: ({ isMarketOpen }) => (isMarketOpen.value = false),
    resume: ({ isMarketOpen }) => (isMarketOpen.value = true),
  },
  {
    reason: 'it is switched off',
    stop: () => useSettingsStore().setAutoRefreshEnabled(false),
    resume: () => useSettingsStore().setAutoRefreshEnabled(true),
  },
  { reason: 'another path is shown', stop: () => (route.path = '/trades'), resume: () => (route.path = '/bots') },
  { reason: 'the screen has gone', stop: ({ screen }) => screen.unmount() },
])('rests while $reason', async ({ stop, resume }) => {
  const opened = open()
  opened.start()
  await nextTick()
  stop(opened)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(opened.load).not.toHaveBeenCalled()
  resume?.(opened)
  await vi.advanceTimersByTimeAsync(5_000)
  expect(opened.load).toHaveBeenCalledTimes(resume ? 1 : 0)
})

it.each<{ who: string; isOn?: boolean; leave?: boolean }>([
  { who: 'somebody who watches' },
  { who: 'somebody who has switched refreshing off, and has no button any more', isOn: false },
  { who: 'somebody who comes back later', leave: true },
])("loads the day's last figures, until they are there, for $who", async ({ isOn = true, leave = false }) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { load, isMarketOpen, start } = open()
  useSettingsStore().setAutoRefreshEnabled(isOn)
  start()
  if (leave) showPage('hidden')
  isMarketOpen.value = false
  if (leave) {
    await vi.advanceTimersByTimeAsync(1_800_000)
    expect(load).not.toHaveBeenCalled()
  }
  load.mockRejectedValueOnce(new Error('No network yet'))
  if (leave) showPage('visible')
  else await vi.advanceTimersByTimeAsync(30_000)
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(load).toHaveBeenCalledTimes(2)
})

it('does not take figures from before the last trades were closed for the last ones', async () => {
  const { load, isMarketOpen, start } = open(() => void (isMarketOpen.value = false))
  start()
  await vi.advanceTimersByTimeAsync(5000)
  showPage('hidden')
  showPage('visible')
  expect(load).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(load).toHaveBeenCalledTimes(3)
})

it.each([
  { was: 'open', isOpen: true },
  { was: 'closed', isOpen: false },
])(
  'loads until it succeeds for somebody who comes back after a while, with auto refresh off and the market $was',
  async (at) => {
    vi.spyOn(console, 'error').mockReturnValue()
    const { load, isMarketOpen, start } = open()
    useSettingsStore().setAutoRefreshEnabled(false)
    if (!at.isOpen) isMarketOpen.value = false
    start()
    await vi.advanceTimersByTimeAsync(60_000)
    load.mockClear()
    const leaveFor = async (milliseconds: number) => {
      showPage('hidden')
      await vi.advanceTimersByTimeAsync(milliseconds)
      showPage('visible')
      await nextTick()
    }
    await leaveFor(20_000)
    expect(load).not.toHaveBeenCalled()
    load.mockRejectedValueOnce(new Error('No network yet'))
    await leaveFor(3_600_000)
    expect(load).toHaveBeenCalledTimes(1)
    // The frame has learned that a new day has begun.
    isMarketOpen.value = true
    await vi.advanceTimersByTimeAsync(3_600_000)
    expect(load).toHaveBeenCalledTimes(2)
  },
)

it.each([
  { when: 'once the market has closed', isReturn: false, tries: 3 },
  { when: 'for somebody who comes back', isReturn: true, tries: 4 },
])('repeats $when only what fails, less and less often, and gives up', async ({ isReturn, tries }) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const good = vi.fn()
  const bad = vi.fn(() => Promise.resolve(false))
  const isMarketOpen = ref(true)
  mount({
    setup() {
      useAutoRefresh([good, bad], { isMarketOpen: () => isMarketOpen.value }).start()
      return () => null
    },
  })
  useSettingsStore().setAutoRefreshEnabled(false)
  if (isReturn) {
    showPage('hidden')
    await vi.advanceTimersByTimeAsync(60_000)
    showPage('visible')
  } else isMarketOpen.value = false
  await vi.advanceTimersByTimeAsync(300_000)
  const calls = () => [good, bad].map((load) => load.mock.calls.length)
  expect(calls()).toEqual([1, tries])
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(calls()).toEqual([1, tries])
})

it('starts nothing for a screen that went during its first load', async () => {
  const { screen, start } = open()
  screen.unmount()
  start()
  await nextTick()
  expect(vi.getTimerCount()).toBe(0)
})

it('refreshes when the phone app returns, for a signed-in user', () => {
  const { screen, load } = open()
  const resume = vi.mocked(onAppResume).mock.calls[0]?.[0]
  resume?.()
  expect(load).not.toHaveBeenCalled()
  useAuthStore().accessToken = 'token'
  resume?.()
  expect(load).toHaveBeenCalledTimes(1)
  screen.unmount()
  expect(offAppResume).toHaveBeenCalledWith(resume)
})
