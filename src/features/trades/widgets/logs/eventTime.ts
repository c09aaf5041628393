import { parseServerTime, startOfDay } from '@/shared/formats/times'
import type { TradeLog } from '@/types/tradeLog'

const HALF_DAY_CLOCK = /(\d{1,2}):(\d{2})(?::(\d{2}))?\s*([ap])m/i
const FULL_DAY_CLOCK = /(\d{1,2}):(\d{2}):(\d{2})/
const DAY = /\d{1,2}\/\d{1,2}\/\d{4}/
const ISO = /[TZ]|^\d{4}-\d{2}-\d{2}/

interface ClockOptions {
  /** Reads a time without am or pm too, as one of 24 hours. */
  fullDay?: boolean
}

/** Finds the first clock time in a text, in seconds since midnight. */
export function clockSeconds(text?: string | null, { fullDay = false }: ClockOptions = {}): number | undefined {
  const found = HALF_DAY_CLOCK.exec(text ?? '') ?? (fullDay ? FULL_DAY_CLOCK.exec(text ?? '') : null)
  if (!found) return undefined
  const [, hour, minute, second = 0, half] = found
  let hours = Number(hour)
  if (half) hours %= 12
  if (half?.toLowerCase() === 'p') hours += 12
  return hours * 3600 + Number(minute) * 60 + Number(second)
}

/** Finds the day in a text, written as day/month/year. */
export const dayIn = (text?: string | null): Date | null => parseServerTime(DAY.exec(text ?? '')?.[0])

/** Returns the moment of a clock time on a day, in epoch milliseconds. */
export const momentOn = (day: Date, seconds: number): number => startOfDay(day) + seconds * 1000

export const logTimeText = ({ createdAtTime, createdAt }: TradeLog): string => createdAtTime || createdAt || ''

/**
 * Tells when an event happened, in epoch milliseconds. A clock time alone belongs to the event's day, or else to the
 * trade's.
 */
export function eventTime(log: TradeLog, tradeDay: string | undefined, today: Date): number | undefined {
  const text = logTimeText(log)
  const moment = ISO.test(text) ? parseServerTime(text) : null
  if (moment) return moment.getTime()
  const seconds = clockSeconds(text, { fullDay: true })
  if (seconds === undefined) return undefined
  return momentOn(dayIn(log.createdAtDate || tradeDay) ?? today, seconds)
}
