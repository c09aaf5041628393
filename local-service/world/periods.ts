import type { DateScope } from '@/types/api'
import { parseDay, previousTradingDay, shortDate, tradingDaysUpTo } from './calendar'

/** The first and the last day, both included. */
export interface Period {
  from: number
  to: number
  /** The period's name beside its figures. */
  label?: string
}

export const EVER: Period = { from: -Infinity, to: Infinity, label: 'Overall' }

export const isWithin = ({ from, to }: Period, day: number) => day >= from && day <= to

const lastTradingDays = (today: number, count: number): Period => ({
  from: tradingDaysUpTo(today, count)[0] ?? today,
  to: today,
  label: `Last ${count} trading days`,
})

const scopes: Record<DateScope, (today: number) => Period> = {
  today: (today) => ({ from: today, to: today, label: 'Today' }),
  yesterday: (today) => ({ from: previousTradingDay(today), to: previousTradingDay(today), label: 'Yesterday' }),
  last_7_trading_days: (today) => lastTradingDays(today, 7),
  last_30_trading_days: (today) => lastTradingDays(today, 30),
  overall: () => EVER,
}

const isScope = (key: string): key is DateScope => Object.hasOwn(scopes, key)

/**
 * The period that a request asks for by `for`, `from` and `to`. Dates take the place of a scope that comes with them:
 * lists send "today" until somebody chooses another. A date that can't be read restricts nothing.
 */
export function periodOf(today: number, scope: string | null, from: string | null, to: string | null): Period {
  const dates = { from: parseDay(from ?? '') || -Infinity, to: parseDay(to ?? '') || Infinity }
  const isBounded = Number.isFinite(dates.from) || Number.isFinite(dates.to)
  if (isBounded) return named(dates)
  return scope && isScope(scope) ? scopes[scope](today) : EVER
}

function named({ from, to }: Period): Period {
  const isBegun = Number.isFinite(from)
  const isEnded = Number.isFinite(to)
  const dates = [...new Set([from, to].filter(Number.isFinite).map(shortDate))].join(' – ')
  return { from, to, label: isBegun && isEnded ? dates : `${isBegun ? 'Since' : 'Until'} ${dates}` }
}
