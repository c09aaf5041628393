/** The service's own way of writing a time, "9:05:07 pm, 3/1/2025", or its date half alone. */
const SERVER_TIME = /(?:(\d{1,2}):(\d{2})(?::(\d{2}))?\s*([ap])m,\s*)?\b(\d{1,2})\/(\d{1,2})\/(\d{4})/i

const ISO_WITHOUT_ZONE = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?)$/

/** India's time is this many milliseconds ahead of UTC, all year round. */
const OFFSET = 5.5 * 3_600_000
const DAY = 24 * 3_600_000

/** Reads the service's times: its own form, day before month, and ISO 8601. Without a zone they are India's. */
export function parseServerTime(text?: string | null): Date | null {
  if (!text) return null
  const own = SERVER_TIME.exec(text)
  if (own) return ownForm(own)
  const date = new Date(text.replace(ISO_WITHOUT_ZONE, '$1T$2+05:30'))
  return Number.isNaN(date.getTime()) ? null : date
}

/** Makes a date of what `SERVER_TIME` has found; null for a day that doesn't exist, such as 31/2. */
function ownForm([, hour = '12', minute = '0', second = '0', half = 'a', ...date]: string[]): Date | null {
  const day = Number(date[0])
  const month = Number(date[1])
  const year = Number(date[2])
  const hours = (Number(hour) % 12) + (half.toLowerCase() === 'p' ? 12 : 0)
  const shown = new Date(Date.UTC(year, month - 1, day, hours, Number(minute), Number(second)))
  const isThere = shown.getUTCMonth() === month - 1 && shown.getUTCDate() === day
  return isThere ? new Date(shown.getTime() - OFFSET) : null
}

/** The beginning of the Indian day that a moment falls on, in epoch milliseconds. */
export const startOfDay = (time: Date): number => Math.floor((time.getTime() + OFFSET) / DAY) * DAY - OFFSET

export type TimeLike = Date | string | number | null | undefined

export function toDate(time: TimeLike): Date | null {
  if (typeof time === 'string') return parseServerTime(time)
  if (time === null || time === undefined) return null
  const date = new Date(time)
  return Number.isNaN(date.getTime()) ? null : date
}

/** The forms that screens share, in Indian English. */
export const TIME_FORMS = {
  /** 3 Jan 2025 */
  date: { day: 'numeric', month: 'short', year: 'numeric' },
  /** 3 Jan */
  day: { day: 'numeric', month: 'short' },
  /** 03 Jan, as long as any other day */
  shortDay: { day: '2-digit', month: 'short' },
  /** 03/01 */
  dayAndMonth: { day: '2-digit', month: '2-digit' },
  /** 09:05 pm */
  time: { hour: '2-digit', minute: '2-digit', hour12: true },
  /** 09:05:07 pm */
  clock: { hour: '2-digit', minute: '2-digit', second: '2-digit', hour12: true },
  /** 3 Jan 2025, 09:05 pm */
  dateTime: { day: 'numeric', month: 'short', year: 'numeric', hour: '2-digit', minute: '2-digit', hour12: true },
  /** 3/1/2025, 9:05:07 pm */
  exact: { day: 'numeric', month: 'numeric', year: 'numeric', hour: 'numeric', minute: '2-digit', second: '2-digit' },
} satisfies Record<string, Intl.DateTimeFormatOptions>

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sept', 'Oct', 'Nov', 'Dec']

/**
 * Writes a day by hand: on a slow phone `Intl` takes long for its first date, and the day's result would wait for it.
 */
function indianDay(time: Date): string {
  const shown = new Date(time.getTime() + OFFSET)
  return `${shown.getUTCDate()} ${MONTHS[shown.getUTCMonth()]}`
}

interface TimeOptions {
  /** Show the device's time instead of India's. */
  own?: boolean
  missing?: string
}

const written = new Map<string, Intl.DateTimeFormat>()

/** A time in India, in one of `TIME_FORMS` or any other form. A text that can't be read is shown as it came. */
export function formatTime(
  time: TimeLike,
  form: Intl.DateTimeFormatOptions = TIME_FORMS.dateTime,
  { own = false, missing = '—' }: TimeOptions = {},
): string {
  const date = toDate(time)
  if (!date) return typeof time === 'string' && time ? time : missing
  if (form === TIME_FORMS.day && !own) return indianDay(date)
  const options = own ? form : { timeZone: 'Asia/Kolkata', ...form }
  const key = JSON.stringify(options)
  let format = written.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat('en-IN', options)
    written.set(key, format)
  }
  return format.format(date)
}

/** Writes a calendar day. The service sends a day alone, or as the time at which it began in India or in UTC. */
export const formatDay = (day?: string | null, form: Intl.DateTimeFormatOptions = TIME_FORMS.day) =>
  formatTime(day, form)

/** Whole minutes as "45m", "2h 5m", "1d 2h": the two largest units, without a rest of 0. */
export function formatHoldingDuration(minutes: number): string {
  if (minutes < 0) return '0m'
  if (minutes < 60) return `${minutes}m`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? twoUnits(hours, 'h', minutes % 60, 'm') : twoUnits(Math.floor(hours / 24), 'd', hours % 24, 'h')
}

const twoUnits = (large: number, largeUnit: string, small: number, smallUnit: string) =>
  `${large}${largeUnit}` + (small ? ` ${small}${smallUnit}` : '')

const SECOND = 1000
const MINUTE = 60 * SECOND

/** A duration in milliseconds as 999ms, 59.9s or 1m 5s. */
export function formatRunTime(ms: number): string {
  if (ms < SECOND) return `${ms}ms`
  if (ms < MINUTE) return `${(ms / SECOND).toFixed(1)}s`
  return `${Math.floor(ms / MINUTE)}m ${Math.floor((ms % MINUTE) / SECOND)}s`
}

/** "5m ago", "3h ago", "6d ago", and `fresh` in the first minute. Undefined for a time a week ago or more. */
export function shortAge(from: Date, fresh: string, now = Date.now()): string | undefined {
  const minutes = Math.floor((now - from.getTime()) / 60_000)
  if (minutes < 1) return fresh
  if (minutes < 60) return `${minutes}m ago`
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return `${hours}h ago`
  return hours < 7 * 24 ? `${Math.floor(hours / 24)}d ago` : undefined
}

/** "5m ago", "3h ago", "6d ago", and the day itself for a time a week ago or more. */
export function ageOrDay(time: TimeLike, fresh: string, now?: number): string {
  const date = toDate(time)
  return date ? (shortAge(date, fresh, now) ?? formatTime(date, TIME_FORMS.day)) : ''
}

const CLOCK = { hour: '2-digit', minute: '2-digit' } as const

/** The time of day as the user's own language writes it. */
export const localClock = (time: TimeLike) => toDate(time)?.toLocaleTimeString([], CLOCK) ?? ''

/** A day and time as the user's own language writes them. A text that can't be read is shown as it came. */
export const localTime = (time: TimeLike, form?: Intl.DateTimeFormatOptions, missing = '-') =>
  toDate(time)?.toLocaleString([], form) ?? (String(time ?? '') || missing)

const UNITS = [
  ['day', 86_400],
  ['hour', 3_600],
  ['minute', 60],
  ['second', 1],
] as const

/** "2 hours ago", "in 5 minutes". */
export function formatRelativeTime(time: TimeLike, now: Date = new Date()): string {
  const date = toDate(time)
  if (!date) return ''
  const passed = now.getTime() - date.getTime()
  const seconds = Math.floor(Math.abs(passed) / 1000)
  const [unit, size] = UNITS.find(([, length]) => seconds >= length) ?? ['second', 1]
  const count = Math.floor(seconds / size)
  const amount = `${count} ${unit}${count === 1 ? '' : 's'}`
  return passed > 0 ? `${amount} ago` : `in ${amount}`
}
