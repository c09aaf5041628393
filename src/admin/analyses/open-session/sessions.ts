import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { MarketForecast, OpenSessionRun } from '@/types/analyses'

/** All analyses of one day, shown as one. */
export interface Session {
  date: string
  status: 'completed' | 'processing' | 'failed' | 'pending'
  /** The run that gives the day its time, cost and texts. */
  main: OpenSessionRun
  /** The best market first. */
  markets: readonly MarketForecast[]
}

const UNRANKED = 99
const rankOf = ({ rank }: MarketForecast) => toNumber(rank) || UNRANKED

function statusOf(runs: readonly OpenSessionRun[]): Session['status'] {
  const has = (status: string) => runs.some((run) => run.status === status)
  if (has('completed')) return 'completed'
  if (has('processing')) return 'processing'
  return runs.every(({ status }) => status === 'failed') ? 'failed' : 'pending'
}

/** Puts the runs of each day together, in the order in which the days first occur. */
export const sessionsOf = (rows: readonly OpenSessionRun[]): Session[] =>
  [...new Set(rows.map(({ session_date }) => session_date))].flatMap((date) => {
    const runs = rows.filter(({ session_date }) => session_date === date)
    const completed = runs.find(({ status }) => status === 'completed')
    const main = completed ?? runs[0]
    if (!main) return []
    const markets = recordsOf(completed?.market_data).sort((one, other) => rankOf(one) - rankOf(other))
    return [{ date, status: statusOf(runs), main, markets }]
  })
