import { formatDay, formatTime, type TimeLike } from '@/shared/formats/times'

const NUMBERS = { day: 'numeric', month: 'numeric', year: 'numeric' } as const

/** 3/1/2025 for the third of January. */
export const dateOf = (time: TimeLike) => formatTime(time, NUMBERS, { missing: '-' })

/** 3/1/2025 for 2025-01-03. */
export const dayOf = (day: string) => (day ? formatDay(day, NUMBERS) : '-')
