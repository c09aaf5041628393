import { toDate, type TimeLike } from './times'

/** Bounds of a date field in a form that acts on days. */
export const DAYS = { min: '2000-01-01', max: '2099-12-31' }

/**
 * Whether a day's year is from this century. A half-typed year, as "26", is a valid one for date fields, but never
 * meant.
 */
export function isUsualDay(day: TimeLike): boolean {
  const year = toDate(day)?.getUTCFullYear() ?? 0
  return year >= 2000 && year < 2100
}

export const isPeriod = (start: string, end: string) => isUsualDay(start) && isUsualDay(end) && start <= end

/** A rule for a date field that may be left empty. */
export const usualDay = (day: string | null) => !day || isUsualDay(day) || 'Check the year'
