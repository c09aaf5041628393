import type { MarketQuote, MarketTimeLogSeries, TimeRange } from '@/types/market'
import { dayNumber, dayText, previousClose, serverTimeText, sessionStart, timeText } from './calendar'
import { expiryFor } from './contracts'
import type { Index } from './indices'
import { money } from './random'
import type { World } from './world'

const MINUTE = 60_000
const POINTS = 90

const RANGES: Record<TimeRange, number> = { '15min': 15, '30min': 30, '1hr': 60, '2hr': 120, '3hr': 180 }

export const isTimeRange = (key: string): key is TimeRange => Object.hasOwn(RANGES, key)
export const TIME_RANGES = Object.keys(RANGES).filter(isTimeRange)

export function quoteOf(world: World, index: Index): MarketQuote {
  const time = world.time()
  const today = dayNumber(time)
  const price = (at: number) => world.prices.index(index, at)
  const closedAt = price(previousClose(time))
  const expiry = expiryFor(index, time)
  let highAt = time
  let lowAt = time
  for (let at = sessionStart(today); at < time; at += 1000) {
    if (price(at) > price(highAt)) highAt = at
    if (price(at) < price(lowAt)) lowAt = at
  }
  return {
    label: index.label,
    ltp: price(time),
    netChange: money(price(time) - closedAt),
    expiryDate: dayText(expiry),
    expiryDaysRemaining: expiry - today,
    updatedAt: serverTimeText(time),
    dayHigh: price(highAt),
    dayLow: price(lowAt),
    dayHighAt: timeText(highAt),
    dayLowAt: timeText(lowAt),
  }
}

/** The points of a price over the last part of the session, oldest first. */
export function pointsOf(priceAt: (time: number) => number, end: number, range: TimeRange) {
  const start = Math.max(sessionStart(dayNumber(end)), end - RANGES[range] * MINUTE)
  const step = Math.max(1000, Math.round((end - start) / POINTS / 1000) * 1000)
  const times = Array.from({ length: Math.floor((end - start) / step) + 1 }, (_, place) => end - place * step).reverse()
  return times.map((time) => ({ ltp: priceAt(time), time: serverTimeText(time), timestamp: time }))
}

export function seriesOf(world: World, index: Index, range: TimeRange): MarketTimeLogSeries {
  const time = world.time()
  const priceAt = (at: number) => world.prices.index(index, at)
  return {
    label: index.label,
    script: index.script,
    currentLtp: priceAt(time),
    timeLogs: pointsOf(priceAt, time, range),
    updatedAt: serverTimeText(time),
  }
}
