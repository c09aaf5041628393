import type { DateScope } from '@/types/api'
import { parseDay, previousTradingDay, tradingDaysUpTo } from './calendar'

/** First and last day, both included. */
export interface Period {
  from: number
  to: number
}

export const EVER: Period = { from: -Infinity, to: Infinity }

export const isWithin = ({ from, to }: Period, day: number) => day >= from && day <= to

const scopes: Record<DateScope, (today: number) => Period> = {
  today: (today) => ({ from: today, to: today }),
  yesterday: (today) => ({ from: previousTradingDay(today), to: previousTradingDay(today) }),
  last_7_trading_days: (today) => ({ from: tradingDaysUpTo(today, 7)[0] ?? today, to: today }),
  last_30_trading_days: (today) => ({ from: tradingDaysUpTo(today, 30)[0] ?? today, to: today }),
  overall: () => EVER,
}

const isScope = (key: string): key is DateScope => Object.hasOwn(scopes, key)

/** What a request means by `for`, `from` and `to`; a date that can't be read is no bound. */
export function periodOf(today: number, scope: string | null, from: string | null, to: string | null): Period {
  if (scope && isScope(scope)) return scopes[scope](today)
  return { from: parseDay(from ?? '') || -Infinity, to: parseDay(to ?? '') || Infinity }
}
