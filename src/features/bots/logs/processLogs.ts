import { toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { FilterField } from '@/shared/forms/fields'
import type { BotProcessLog } from '@/types/botLogs'

const QUICK_SECONDS = 30

/** Colours a run's mark: still under way, quick, or slow. A run without a known duration counts as slow. */
export function markOf({ ended_at, duration_seconds }: BotProcessLog): Tone {
  if (!ended_at) return 'warn'
  return toNumber(duration_seconds, NaN) <= QUICK_SECONDS ? 'profit' : 'info'
}

export function speedOf(duration: unknown): string {
  const seconds = toNumber(duration, NaN)
  if (seconds < 60) return 'Fast'
  return seconds < 300 ? 'Normal' : 'Slow'
}

/** Shortens a long version to its beginning and its end, which tell versions apart. */
export function shortVersion(version: string): string {
  const text = version.trim()
  return text.length <= 18 ? text : `${text.slice(0, 8)}…${text.slice(-6)}`
}

export interface LogFilters {
  /** One of the days on offer. A chosen day sets both dates below to itself. */
  date: string
  date_from: string
  date_to: string
  market_version: string
  event_type: string
  duration_min: number
  duration_max: number
  with_events: boolean
}

const DAY = { weekday: 'short', ...TIME_FORMS.date } as const

/**
 * Returns the filters of the process logs. `dates` are the days with logs; undefined until the service has told them.
 */
export function filterFields(
  dates: readonly string[] | undefined,
  versions: readonly string[],
): FilterField<LogFilters>[] {
  return [
    {
      name: 'date',
      label: 'Available Dates',
      kind: 'select',
      options: (dates ?? []).map((date) => ({ value: date, label: formatTime(date, DAY) })),
      hint: dates?.length === 0 ? 'No dates available' : undefined,
      clearable: true,
    },
    { name: 'date_from', label: 'From Date', kind: 'date', clearable: true },
    { name: 'date_to', label: 'To Date', kind: 'date', clearable: true },
    {
      name: 'market_version',
      label: 'Market Version',
      kind: 'select',
      options: versions.map((version) => ({ value: version, label: version })),
      clearable: true,
    },
    { name: 'event_type', label: 'Event Type', kind: 'text', clearable: true },
    { name: 'duration_min', label: 'Min Duration (s)', kind: 'number', clearable: true },
    { name: 'duration_max', label: 'Max Duration (s)', kind: 'number', clearable: true },
    { name: 'with_events', label: 'With Events Only', kind: 'switch', hint: 'Show only logs with trade events' },
  ]
}

/**
 * Keeps the chosen day and the two dates in step: a chosen day fills both dates, and a date set by hand clears the day.
 */
export function linkedDates(before: Partial<LogFilters>, change: Partial<LogFilters>): Partial<LogFilters> {
  if ('date' in change && change.date !== before.date)
    return { ...change, date_from: change.date, date_to: change.date }
  const isByHand = (['date_from', 'date_to'] as const).some((name) => name in change && change[name] !== before[name])
  return isByHand ? { ...change, date: undefined } : change
}

export const dateOf = (time?: string | null) => formatTime(time, TIME_FORMS.date, { missing: 'N/A' })
export const clockOf = (time?: string | null) => formatTime(time, TIME_FORMS.clock, { missing: 'N/A' })
