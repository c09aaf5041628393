import {
  dayNumber,
  isInSession,
  isTradingDay,
  nextTradingDay,
  previousTradingDay,
  sessionStart,
  startOfDay,
} from './calendar'

export interface MarketClock {
  /** Market time in whole seconds, always within trading hours. */
  now: () => number
  /** Whether the market is simulated. Outside trading hours it is, and its time differs from the clock's. */
  isSimulated: () => boolean
}

const LATE_MORNING = 11 * 3_600_000

export function createMarketClock(now: () => number): MarketClock {
  const started = now()
  let offset = isInSession(started) ? 0 : lateMorning(started) - started

  const read = () => {
    const time = Math.floor((now() + offset) / 1000) * 1000
    if (isInSession(time)) return time
    // When the session is over, the next one starts at once, so that there is always something to see.
    const opening = sessionStart(nextTradingDay(dayNumber(time)))
    offset += opening - time
    return opening
  }
  return {
    now: read,
    isSimulated() {
      read()
      return offset !== 0
    },
  }
}

/** A moment late in the morning of the last trading day, when the day already has a history. */
function lateMorning(time: number): number {
  const today = dayNumber(time)
  return startOfDay(isTradingDay(today) ? today : previousTradingDay(today)) + LATE_MORNING
}
