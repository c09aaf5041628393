import { toNumber } from '@/shared/formatters'
import { parseServerTime } from '@/shared/times'
import type { TimeLogPoint } from '@/types/market'

const SECONDS_BELOW = 1e12

/** When a price was taken, in milliseconds; NaN when it doesn't tell a date. Its timestamp may count seconds. */
export function momentOf({ timestamp, time }: TimeLogPoint): number {
  const stamp = toNumber(timestamp, NaN)
  if (!Number.isNaN(stamp)) return stamp < SECONDS_BELOW ? stamp * 1000 : stamp
  return parseServerTime(time)?.getTime() ?? NaN
}
