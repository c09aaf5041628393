import { enableAutoUnmount, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { useAppStore } from './appStore'
import { useFakeTime } from './useFakeTime'

const NOW = new Date('2025-01-10T12:00:00+05:30')

beforeEach(() => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'setInterval', 'clearInterval'] })
  setActivePinia(createPinia())
})

enableAutoUnmount(afterEach)

afterEach(() => {
  vi.useRealTimers()
})

describe("a screen's clock", () => {
  const open = () => {
    let time: ReturnType<typeof useFakeTime> | undefined
    const screen = mount({
      setup() {
        time = useFakeTime()
        return () => null
      },
    })
    if (!time) throw new Error('The screen was not set up')
    return { screen, time }
  }

  it('ticks by one timer for all, rests while the time is simulated, and ends with the last screen', async () => {
    const first = open()
    const second = open()
    expect(vi.getTimerCount()).toBe(1)
    vi.advanceTimersByTime(2000)
    expect(second.time.currentTime.value.getTime()).toBe(NOW.getTime() + 2000)

    const store = useAppStore()
    store.$patch({ isFakeMarket: true, fakeTimeDate: new Date('2025-01-03T09:15:00+05:30') })
    await nextTick()
    expect(vi.getTimerCount()).toBe(0)
    expect(first.time.currentDateTimeFormatted.value).toBe('3 Jan 2025 09:15:00 am')

    store.isFakeMarket = false
    await nextTick()
    expect(vi.getTimerCount()).toBe(1)
    first.screen.unmount()
    expect(vi.getTimerCount()).toBe(1)
    second.screen.unmount()
    expect(vi.getTimerCount()).toBe(0)
  })

  it('tells how far a time is', () => {
    const { screen, time } = open()
    const ago = (seconds: number) => new Date(NOW.getTime() - seconds * 1000)
    expect(time.getTimeDifference(ago(93_784))).toEqual({
      days: 1,
      hours: 2,
      minutes: 3,
      seconds: 4,
      totalMinutes: 1563,
    })
    expect([90, 0, 1, -7200].map((seconds) => time.formatRelativeTime(ago(seconds)))).toEqual([
      '1 minute ago',
      'in 0 seconds',
      '1 second ago',
      'in 2 hours',
    ])
    expect([-3, 59, 60, 61, 1440, 1500].map(time.formatHoldingDuration)).toEqual([
      '0m',
      '59m',
      '1h',
      '1h 1m',
      '1d',
      '1d 1h',
    ])
    expect(time.isYesterday(ago(13 * 3600))).toBe(true)
    expect(time.isToday(ago(13 * 3600))).toBe(false)
    expect(time.isToday(ago(3600))).toBe(true)
    screen.unmount()
  })
})
