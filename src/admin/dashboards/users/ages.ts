import { formatTime, TIME_FORMS, toDate, type TimeLike } from '@/shared/formats/times'

const MINUTE = 60_000
const DAY = 86_400_000

/** Tells how long ago the figures were loaded. */
export function ageOf(loadedAt: Date | undefined, now: Date): string {
  if (!loadedAt) return ''
  const minutes = Math.floor((now.getTime() - loadedAt.getTime()) / MINUTE)
  if (minutes < 1) return 'just now'
  return minutes < 60 ? `${minutes} min ago` : `${Math.floor(minutes / 60)}h ago`
}

const startOfDay = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate()).getTime()

/** Names a day of the last week; older days have no name. */
function dayText(days: number): string | undefined {
  if (days <= 0) return 'Today'
  if (days === 1) return 'Yesterday'
  if (days < 7) return `${days} days ago`
  return undefined
}

/**
 * Writes a time as "Today 09:05 am" or "3 days ago 09:05 am", and after a week with its date. Days are those of the
 * calendar.
 */
export function dayAndTime(time: TimeLike, now: Date): string {
  const date = toDate(time)
  if (!date) return '—'
  // Rounding is needed where the clock changes: such a day has 23 or 25 hours.
  const days = Math.round((startOfDay(now) - startOfDay(date)) / DAY)
  const day = dayText(days) ?? formatTime(date, TIME_FORMS.day, { own: true })
  return `${day} ${formatTime(date, TIME_FORMS.time, { own: true })}`
}
