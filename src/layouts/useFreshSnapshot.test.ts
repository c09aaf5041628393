import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { noteRequest } from '@/shared/outside/paymentsUnderWay'
import { useAppStore } from '@/stores/appStore'
import { useAuthStore } from '@/stores/authStore'
import { Refusal, fakeService } from '@/testing/fakeService'
import { showPage } from '@/testing/showPage'
import { useFreshSnapshot } from './useFreshSnapshot'

let scope = effectScope()
const asked: unknown[] = []
let isDown = false
let isMarketOpen: boolean | undefined

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date('2026-03-16T09:14:30+05:30') })
  vi.spyOn(console, 'error').mockReturnValue()
  setActivePinia(createPinia())
  fakeService(({ body }) => {
    const { method } = body as { method: string }
    if (method === 'getDashboard') asked.push(body)
    return isDown || method === 'bulkCloseTrades' ? new Refusal(504) : { data: { accountId: 1, isMarketOpen } }
  })
  const auth = useAuthStore()
  auth.accessToken = 'T'
  await auth.fetchDashboard('today')
  scope = effectScope()
  scope.run(useFreshSnapshot)
  asked.length = 0
})
afterEach(() => {
  isMarketOpen = undefined
  scope.stop()
  vi.useRealTimers()
})

it('asks again for the same period when the market opens or closes, after a while out of sight and after changes', async () => {
  const times = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds)
    return asked.splice(0).length
  }
  expect(await times(20_000)).toBe(0)
  expect(await times(20_000)).toBe(1)

  showPage('hidden')
  await times(5000)
  showPage('visible')
  expect(await times(1000)).toBe(0)
  showPage('hidden')
  await vi.advanceTimersByTimeAsync(3_600_000)
  asked.length = 0
  showPage('visible')
  expect(await times(1000)).toBe(1)

  await remoteCall('bot', 'botList')
  expect(await times(60_000)).toBe(0)
  // The bots may have traded since.
  await remoteCall('bot', 'botList')
  expect(await times(1000)).toBe(1)
  await times(60_000)
  await Promise.all([remoteCall('bot', 'botList'), useAuthStore().fetchDashboard('today')])
  expect(await times(1000)).toBe(1)
  await Promise.all([remoteCall('bot', 'saveBot', { data: {} }), remoteCall('enterprise-bot', 'saveBot', { data: {} })])
  await vi.advanceTimersByTimeAsync(1000)
  expect(asked.splice(0)).toEqual([{ method: 'getDashboard', for: 'today' }])
  // Without an answer nobody knows whether the trades were closed.
  await expect(remoteCall('trade', 'bulkCloseTrades', { data: { tradeIds: [1] } })).rejects.toThrow()
  expect(await times(1000)).toBe(1)
})

it('asks for plan and summary at each return while the plan may change by itself', async () => {
  const methods: string[] = []
  fakeService(({ body }) => {
    methods.push((body as { method: string }).method)
    return { data: { accountId: 1 } }
  })
  const comeBack = async () => {
    showPage('hidden')
    await vi.advanceTimersByTimeAsync(2000)
    methods.length = 0
    showPage('visible')
    await vi.advanceTimersByTimeAsync(1000)
    return methods.sort()
  }
  expect(await comeBack()).toEqual([])
  noteRequest(true)
  expect(await comeBack()).toEqual(['getDashboard', 'getPlan'])
  noteRequest(false)
  expect(await comeBack()).toEqual([])
  // Another tab has learnt something of a payment.
  for (const key of ['auth_redirect_path', 'orvix_payments']) window.dispatchEvent(new StorageEvent('storage', { key }))
  await vi.advanceTimersByTimeAsync(1000)
  expect(methods.sort()).toEqual(['getDashboard', 'getPlan'])
})

it('asks less and less often until an answer comes, but not while nobody sees the page', async () => {
  const times = async (seconds: number) => {
    asked.length = 0
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return asked.length
  }
  isDown = true
  await times(180)
  expect(await times(300)).toBe(10)
  await expect(remoteCall('bot', 'botList')).rejects.toThrow()
  expect(await times(1)).toBe(0)
  showPage('hidden')
  expect(await times(300)).toBe(0)
  isDown = false
  showPage('visible')
  expect(await times(1)).toBe(1)
  expect(await times(300)).toBe(0)
})

it('goes on asking for half an hour while the service says that the market has not opened or closed', async () => {
  const timesUntil = async (clock: string) => {
    asked.length = 0
    await vi.advanceTimersByTimeAsync(Date.parse(`2026-03-16T${clock}+05:30`) - Date.now())
    return asked.length
  }
  isMarketOpen = false
  await timesUntil('09:17:00')
  expect(await timesUntil('09:19:00')).toBe(1)
  isMarketOpen = true
  expect(await timesUntil('09:22:00')).toBe(1)
  expect(await timesUntil('15:29:00')).toBe(0)
  await timesUntil('15:32:00')
  expect(await timesUntil('15:59:00')).toBe(9)
  await timesUntil('16:01:00')
  expect(await timesUntil('20:00:00')).toBe(0)
})

it.each([-20, 7, 45])(
  'follows the market on a clock that is %i minutes fast, and once it is set right',
  async (fast) => {
    const at = (clock: string) => Date.parse(`2026-03-16T${clock}+05:30`)
    let ahead = fast * 60_000
    fakeService(({ body }) => {
      asked.push((body as { method: string }).method)
      return { data: { accountId: 1, isMarketOpen: false, serverTime: new Date(Date.now() - ahead).toISOString() } }
    })
    const askedUntil = async (clock: string) => {
      asked.length = 0
      await vi.advanceTimersByTimeAsync(at(clock) + ahead - Date.now())
      return asked
    }
    vi.setSystemTime(at('09:10:00') + ahead)
    await useAppStore().fetchAppStatus()
    await askedUntil('09:14:50')
    expect(await askedUntil('09:15:30')).toEqual(['getDashboard'])

    vi.setSystemTime(at('15:20:00'))
    ahead = 0
    await askedUntil('15:29:50')
    expect(await askedUntil('15:30:30')).toEqual(['getDashboard'])
  },
)
