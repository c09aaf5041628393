import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { TIME_FORMS, formatTime } from '@/shared/formats/times'
import type { TimeRange } from '@/types/market'
import type { PriceSeries } from '@/types/trade'
import { clockSeconds, dayIn, momentOn } from '../../widgets/logs/eventTime'

export interface PricePoint {
  x: number
  y: number
  /** The heading of the point's tooltip. */
  name: string
}

/** The market's hours, in minutes since midnight. */
const OPENS = 9 * 60 + 15
const CLOSES = 15 * 60 + 30

/**
 * Tells when a price was noted, in milliseconds; undefined outside the market's hours and on another day than the
 * trade's.
 */
function momentIn(text: unknown, tradeDay: number | undefined): number | undefined {
  if (typeof text !== 'string') return undefined
  const [clock, date, ...more] = text.split(',')
  const seconds = clockSeconds(clock)
  const day = dayIn(date)
  if (seconds === undefined || !day || more.length) return undefined
  const minute = Math.floor(seconds / 60)
  if (minute < OPENS || minute > CLOSES) return undefined
  return tradeDay === undefined || day.getTime() === tradeDay ? momentOn(day, seconds) : undefined
}

/** Lists the prices of the trade's day in a range, earliest first. What can't be read is left out. */
export function pricesIn(series: PriceSeries | null | undefined, range: TimeRange, tradeDate?: string): PricePoint[] {
  const tradeDay = dayIn(tradeDate)?.getTime()
  return recordsOf(series?.[range])
    .flatMap(({ time, ltp }) => {
      const x = momentIn(time, tradeDay)
      const y = toNumber(ltp, NaN)
      return x === undefined || Number.isNaN(y) ? [] : [{ x, y, name: formatTime(x, TIME_FORMS.clock) }]
    })
    .sort((one, other) => one.x - other.x)
}

export function nearestPrice(points: readonly PricePoint[], moment: number): number | undefined {
  const distance = ({ x }: PricePoint) => Math.abs(x - moment)
  return points.reduce<PricePoint | undefined>(
    (nearest, point) => (nearest && distance(nearest) <= distance(point) ? nearest : point),
    undefined,
  )?.y
}
