import { formatDay, formatTime, type TimeLike } from '@/shared/formats/times'

const NUMBERS = { day: 'numeric', month: 'numeric', year: 'numeric' } as const

/** The day of a point in time: 3/1/2025 for 3 January. */
export const dateOf = (time: TimeLike) => formatTime(time, NUMBERS, { missing: '-' })

/** A day that comes without a time: 3/1/2025 for 2025-01-03. */
export const dayOf = (day: string) => (day ? formatDay(day, NUMBERS) : '-')
