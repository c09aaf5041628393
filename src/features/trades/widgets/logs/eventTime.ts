import { parseServerTime, startOfDay } from '@/shared/formats/times'
import type { TradeLog } from '@/types/tradeLog'

const HALF_DAY_CLOCK = /(\d{1,2}):(\d{2})(?::(\d{2}))?\s*([ap])m/i
const FULL_DAY_CLOCK = /(\d{1,2}):(\d{2}):(\d{2})/
const DAY = /\d{1,2}\/\d{1,2}\/\d{4}/
const ISO = /[TZ]|^\d{4}-\d{2}-\d{2}/

interface ClockOptions {
  /** Read a time without am or pm too, as one of 24 hours. */
  fullDay?: boolean
}

/** The first clock time in a text, in seconds since midnight. */
export function clockSeconds(text?: string | null, { fullDay = false }: ClockOptions = {}): number | undefined {
  const found = HALF_DAY_CLOCK.exec(text ?? '') ?? (fullDay ? FULL_DAY_CLOCK.exec(text ?? '') : null)
  if (!found) return undefined
  const [, hour, minute, second = 0, half] = found
  const hours = half ? (Number(hour) % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : Number(hour)
  return hours * 3600 + Number(minute) * 60 + Number(second)
}

/** The day, written day/month/year, that stands in a text. */
export const dayIn = (text?: string | null): Date | null => parseServerTime(DAY.exec(text ?? '')?.[0])

/** The moment of a clock time on a day, in milliseconds. */
export const momentOn = (day: Date, seconds: number): number => startOfDay(day) + seconds * 1000

export const logTimeText = ({ createdAtTime, createdAt }: TradeLog): string => createdAtTime || createdAt || ''

/** When an event happened, in milliseconds. A clock time alone is one of the event's day, else of the trade's. */
export function eventTime(log: TradeLog, tradeDay: string | undefined, today: Date): number | undefined {
  const text = logTimeText(log)
  const moment = ISO.test(text) ? parseServerTime(text) : null
  if (moment) return moment.getTime()
  const seconds = clockSeconds(text, { fullDay: true })
  if (seconds === undefined) return undefined
  return momentOn(dayIn(log.createdAtDate || tradeDay) ?? today, seconds)
}
