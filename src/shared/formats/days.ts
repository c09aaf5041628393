import { toDate, type TimeLike } from './times'

/** What a day's field is bounded by in a form that acts on days. */
export const DAYS = { min: '2000-01-01', max: '2099-12-31' }

/** A year typed by half, as "26", is a year too, and so is one with a digit too many: no trade or mail is of these. */
export function isUsualDay(day: TimeLike): boolean {
  const year = toDate(day)?.getUTCFullYear() ?? 0
  return year >= 2000 && year < 2100
}

export const isPeriod = (start: string, end: string) => isUsualDay(start) && isUsualDay(end) && start <= end

/** For a field that may be left empty. */
export const usualDay = (day: string | null) => !day || isUsualDay(day) || 'Check the year'
