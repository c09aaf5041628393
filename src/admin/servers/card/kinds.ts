import { toDate } from '@/shared/formats/times'

type Time = string | null | undefined

/** Where the cards of order managers and trader managers differ. Ages are told as of `now`, in epoch ms. */
export interface ServerKind {
  isOnline: (seenAt: Time, now: number) => boolean
  ageText: (time: Time, now: number) => string
  /** What the concurrent tasks of the machine's program are called. */
  tasks: string
  /** Whether the machine tells how many bots it looks after. */
  hasBots: boolean
}

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const UNITS = [
  ['d', 24 * HOUR],
  ['h', HOUR],
  ['m', MINUTE],
  ['s', 1000],
] as const

/** A server's clock may run ahead: a time that is yet to come counts as now. */
function millisecondsSince(time: Time, now: number): number | null {
  const date = toDate(time || null)
  return date && Math.max(0, now - date.getTime())
}

/** Writes a time span in its largest whole unit. */
function shortText(passed: number): string {
  const [unit, length] = UNITS.find(([, length]) => passed >= length) ?? ['s', 1000]
  return `${Math.floor(passed / length)}${unit} ago`
}

export const ORDER_MANAGERS: ServerKind = {
  isOnline: (seenAt, now) => (millisecondsSince(seenAt, now) ?? Infinity) <= MINUTE,
  ageText(time, now) {
    const passed = millisecondsSince(time, now)
    return passed === null ? '—' : shortText(passed)
  },
  tasks: 'Goroutines',
  hasBots: false,
}

export const TRADER_MANAGERS: ServerKind = {
  isOnline: (seenAt, now) => (millisecondsSince(seenAt, now) ?? Infinity) < MINUTE,
  ageText(time, now) {
    const passed = millisecondsSince(time, now)
    if (passed === null) return 'Never'
    if (passed < MINUTE) return 'Online now'
    return passed < HOUR ? shortText(passed) : (toDate(time)?.toLocaleString() ?? '')
  },
  tasks: 'Go',
  hasBots: true,
}
