/** `days` is the length of a preset, today included. */
export const TRADE_PERIODS = [
  { value: 'today', label: 'Today', days: 1 },
  { value: '7d', label: '7D', days: 7 },
  { value: '30d', label: '30D', days: 30 },
  { value: '90d', label: '90D', days: 90 },
] as const

export type DateRangePreset = (typeof TRADE_PERIODS)[number]['value'] | 'custom'

export interface Period {
  /** null stands for the period that the service chooses by itself. */
  key: DateRangePreset | null
  /** Dates as "2026-03-31", or empty. Only a custom period needs them. */
  from: string
  to: string
}

/** How many days of user growth a chart can show. */
export const GROWTH_RANGES = [7, 30, 90].map((value) => ({ value, label: `${value}D` }))

interface Dates {
  from: string
  to: string
}

const presetOf = ({ key }: Period) => TRADE_PERIODS.find(({ value }) => value === key)
const twoDigits = (number: number) => String(number).padStart(2, '0')

const localDate = (time: Date) =>
  [String(time.getFullYear()).padStart(4, '0'), twoDigits(time.getMonth() + 1), twoDigits(time.getDate())].join('-')

const utcDate = (time: Date) => time.toISOString().slice(0, 10)

function datesOf(period: Period, now: Date, dateOf: (time: Date) => string): Dates | null {
  const { from, to } = period
  const preset = presetOf(period)
  if (!preset) return from && to ? { from, to } : null
  const first = new Date(now)
  first.setDate(now.getDate() - (preset.days - 1))
  return { from: dateOf(first), to: dateOf(now) }
}

/** The first and the last day of a period in local time; null unless both are known. */
export const tradeRangeDates = (period: Period, now: Date) => datesOf(period, now, localDate)

/** Like `tradeRangeDates`, for days in UTC: until 05:30 in the morning, India's today is still yesterday there. */
export const liveRangeDates = (period: Period, now: Date) => datesOf(period, now, utcDate)

export function periodLabel(period: Period): string {
  const { from, to } = period
  return presetOf(period)?.label ?? (from && to ? `${from} – ${to}` : 'Default range')
}
