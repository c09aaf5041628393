import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { Refusal, fakeService } from '@/testing/fakeService'
import { useAppStore } from './appStore'

const NOW = new Date('2025-01-10T12:00:00+05:30')

beforeEach(() => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'setInterval', 'clearInterval'] })
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

afterEach(() => {
  vi.useRealTimers()
})

async function withStatus(status: unknown) {
  const sent = fakeService(() => status)
  const store = useAppStore()
  await store.fetchAppStatus()
  return { store, sent }
}

describe('the market time', () => {
  it.each([
    { fakeTime: '9:05:07 pm, 3/1/2025', shown: '3 Jan 2025, 09:05:07 pm' },
    { fakeTime: '2025-01-03T09:15:00+05:30', shown: '3 Jan 2025, 09:15:00 am' },
    { fakeTime: 'soon', shown: '10 Jan 2025, 12:00:00 pm' },
    { fakeTime: null, shown: '10 Jan 2025, 12:00:00 pm' },
  ])('is $shown when the simulated time is $fakeTime', async ({ fakeTime, shown }) => {
    const { store, sent } = await withStatus({ data: { isFakeMarket: true, fakeTime, serverTime: 'as sent' } })
    expect(sent[0]).toMatchObject({ path: '/v1/system', body: { method: 'getAppStatus' } })
    expect(`${store.currentDateFormatted}, ${store.currentTimeFormatted}`).toBe(shown)
    expect(store).toMatchObject({ isFakeMarket: true, serverTime: 'as sent', isLoading: false })
  })

  it('follows the clock while the simulated market is off', async () => {
    const { store } = await withStatus({ fakeTime: '2025-01-03T09:15:00+05:30' })
    expect(store.currentTime).toEqual(NOW)
    vi.advanceTimersByTime(24 * 3600 * 1000)
    expect(store.isToday(NOW)).toBe(false)
    expect(store.isToday('1:00:00 am, 11/1/2025')).toBe(true)
    expect(store.getTimeOffset()).toBe(0)
    expect(store.toFakeTime(NOW)).toBe(NOW)
  })

  it('moves other times along with a simulated one', async () => {
    const { store } = await withStatus({ isFakeMarket: true, fakeTime: '2025-01-10T11:00:00+05:30' })
    expect(store.toFakeTime(new Date('2025-01-10T12:30:00+05:30'))).toEqual(new Date('2025-01-10T11:30:00+05:30'))
    expect(store.calculateHoldingDuration('10:00:30 am, 10/1/2025')).toBe(59)
    expect(store.calculateHoldingDuration('10:00:00 am, 10/1/2025', '9:00:00 am, 10/1/2025')).toBe(0)
  })

  it('stays as it was when the service fails', async () => {
    const { store } = await withStatus({ isFakeMarket: true, fakeTime: '2025-01-03T09:15:00+05:30' })
    await withStatus(new Refusal(500))
    expect(store.isFakeMarket).toBe(true)
    expect(store.isLoading).toBe(false)
  })

  it('is polled once at a time, until the store is reset', async () => {
    const sent = fakeService(() => ({ isFakeMarket: true }))
    const store = useAppStore()
    store.startPolling()
    store.startPolling(1000)
    await vi.advanceTimersByTimeAsync(2000)
    expect(sent).toHaveLength(4)
    store.resetStore()
    expect(vi.getTimerCount()).toBe(0)
    expect(store.isFakeMarket).toBe(false)
  })
})
