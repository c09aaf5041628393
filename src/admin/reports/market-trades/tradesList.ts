import type { ReportedTrade } from '@/types/marketTradeReport'
import { count } from './figures'

/** The page sizes that both tables offer. */
export const PAGE_SIZES = [10, 20, 50, Infinity]

export const MARKET_FILTERS = [
  { value: 'all', label: 'All' },
  { value: 'nifty', label: 'Nifty' },
  { value: 'bank_nifty', label: 'Bank Nifty' },
  { value: 'sensex', label: 'Sensex' },
]

export const RESULT_FILTERS = [
  { value: 'all', label: 'All' },
  { value: 'profit', label: 'Profit' },
  { value: 'loss', label: 'Loss' },
]

const fits = (filter: string, value: string) => filter === 'all' || filter === value

export const tradesLeft = (trades: readonly ReportedTrade[], filters: { market: string; result: string }) =>
  trades.filter(({ market, result }) => fits(filters.market, market) && fits(filters.result, result))

export function tradesText(left: number, all: number): string {
  if (!all) return 'No trades in the selected period and filters.'
  if (left === all) return `${count(all)} trades in the selected period (same scope as charts).`
  return `${count(left)} of ${count(all)} trades after market / result filters.`
}
