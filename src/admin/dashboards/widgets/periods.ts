/** A preset by its key, "custom" for two dates, or null for whatever the service shows unasked. */
export interface Period<Preset extends string = string> {
  key: Preset | 'custom' | null
  /** Year-month-day, or empty. */
  from: string
  to: string
}

export interface PeriodPreset<Preset extends string = string> {
  value: Preset
  label: string
  /** How many it covers, today among them. */
  days: number
}

export const TRADE_PERIODS = [
  { value: 'today', label: 'Today', days: 1 },
  { value: '7d', label: '7D', days: 7 },
  { value: '30d', label: '30D', days: 30 },
  { value: '90d', label: '90D', days: 90 },
] as const satisfies readonly PeriodPreset[]

const twoDigits = (number: number) => String(number).padStart(2, '0')

export const localDate = (time: Date) =>
  [String(time.getFullYear()).padStart(4, '0'), twoDigits(time.getMonth() + 1), twoDigits(time.getDate())].join('-')

export const utcDate = (time: Date) => time.toISOString().slice(0, 10)

/** First and last day of a period, today as `dateOf` tells it; nothing unless both are known. */
export function datesOf(
  { key, from, to }: Period,
  presets: readonly PeriodPreset[],
  now: Date,
  dateOf = localDate,
): { from: string; to: string } | null {
  const preset = presets.find(({ value }) => value === key)
  if (!preset) return from && to ? { from, to } : null
  const first = new Date(now)
  first.setDate(now.getDate() - (preset.days - 1))
  return { from: dateOf(first), to: dateOf(now) }
}

export function periodLabel({ key, from, to }: Period, presets: readonly PeriodPreset[]): string {
  const preset = presets.find(({ value }) => value === key)
  return preset?.label ?? (from && to ? `${from} – ${to}` : 'Default range')
}
