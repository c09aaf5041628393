import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { parseServerTime } from '@/shared/formats/times'
import type { MarketTimeLogSeries, TimeLogPoint } from '@/types/market'

/** Timestamps below this number count seconds, all others milliseconds. */
const SECONDS_BELOW = 1e12

/** Tells when a price was taken, in epoch milliseconds; NaN where no date is known. */
export function momentOf({ timestamp, time }: TimeLogPoint): number {
  const stamp = toNumber(timestamp, NaN)
  if (!Number.isNaN(stamp)) return stamp < SECONDS_BELOW ? stamp * 1000 : stamp
  return parseServerTime(time)?.getTime() ?? NaN
}

/** Finds the points of a series that tell a price. */
export const pricedPoints = (series?: MarketTimeLogSeries | null): TimeLogPoint[] =>
  recordsOf(series?.timeLogs).filter(({ ltp }) => !Number.isNaN(toNumber(ltp, NaN)))
