import { TIME_FORMS, formatTime } from '@/shared/formats/times'
import type { ChartTime } from './series'

const DAY_TEXT = /^\d{4}-\d{2}-\d{2}$/
const DAY = 86_400

/** Counts a time in whole seconds. A day begins at midnight UTC. NaN if the time can't be read. */
export function secondOf(time: ChartTime): number {
  if (typeof time === 'number') return Math.floor(time)
  if (typeof time === 'string') return DAY_TEXT.test(time) ? Date.parse(time) / 1000 : NaN
  return Date.UTC(time.year, time.month - 1, time.day) / 1000
}

/** Writes a time of day as the Indian market's, and a day as the same one everywhere. */
const written = (time: ChartTime, form: Intl.DateTimeFormatOptions) =>
  formatTime(secondOf(time) * 1000, typeof time === 'number' ? form : { ...form, timeZone: 'UTC' })

const SHORT_DAY = { day: '2-digit', month: 'short' } as const

/**
 * How the time scale writes years, months and days, by the library's numbers for them. Higher numbers are times of day.
 */
const TICKS: readonly Intl.DateTimeFormatOptions[] = [
  { year: 'numeric' },
  { month: 'short', year: 'numeric' },
  SHORT_DAY,
]

export const tickText = (time: ChartTime, kind: number) =>
  written(time, TICKS[kind] ?? (typeof time === 'number' ? TIME_FORMS.time : SHORT_DAY))

export const crosshairText = (time: ChartTime, byClock: boolean) =>
  written(time, byClock && typeof time === 'number' ? TIME_FORMS.time : SHORT_DAY)

export function headText(time: ChartTime, byClock: boolean): string {
  if (typeof time !== 'number') return written(time, { ...SHORT_DAY, year: 'numeric' })
  return written(time, byClock ? TIME_FORMS.time : { ...SHORT_DAY, ...TIME_FORMS.time })
}

/** Whether all times lie on one day in India. Calendar days without a time don't count. */
export function isIntraday(times: readonly ChartTime[]): boolean {
  const moments = times.filter((time) => typeof time === 'number')
  const first = moments[0]
  const last = moments.at(-1)
  if (first === undefined || last === undefined) return false
  return last - first <= DAY && written(first, TIME_FORMS.date) === written(last, TIME_FORMS.date)
}
