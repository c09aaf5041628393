import { percentOf, toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import { tradeNetPnl } from '../widgets/tradeFigures'

/** A trade as the comparison shows it. Its `totalPNL` is the net P&L at this moment. */
export interface ComparedTrade extends Trade {
  totalPNL: number
  pnlPercentage: number
}

export function comparedTrade(trade: Trade): ComparedTrade {
  const totalPNL = tradeNetPnl(trade, { preferEstimate: true })
  return { ...trade, totalPNL, pnlPercentage: percentOf(totalPNL, toNumber(trade.totalInvest)) }
}

const METRICS = {
  investment: { field: 'totalInvest', best: 'lowest' },
  units: { field: 'unit', best: 'lowest' },
  pnl: { field: 'totalPNL', best: 'highest' },
  maxPnl: { field: 'maxProfit', best: 'highest' },
  minPnl: { field: 'minProfit', best: 'lowest' },
  maxPrice: { field: 'maxPrice', best: 'highest' },
  minPrice: { field: 'minPrice', best: 'highest' },
  holding: { field: 'holdingInMinutes', best: 'lowest' },
} as const satisfies Record<string, { field: keyof Trade; best: 'lowest' | 'highest' }>

export type CompareMetric = keyof typeof METRICS

const compareMetricValue = (trade: ComparedTrade, metric: CompareMetric) => toNumber(trade[METRICS[metric].field])

/** Finds the ids of the best and the worst trade in a metric. Where all are equal, none is the worst. */
export function markBestWorst(trades: readonly ComparedTrade[], metric: CompareMetric) {
  const valueOf = (trade: ComparedTrade) => compareMetricValue(trade, metric)
  const direction = METRICS[metric].best === 'lowest' ? 1 : -1
  const ranked = [...trades].sort((one, other) => direction * (valueOf(one) - valueOf(other)))
  const first = ranked[0]
  const last = ranked.at(-1)
  if (ranked.length < 2 || !first || !last) return {}
  return { best: first.id, worst: valueOf(first) === valueOf(last) ? undefined : last.id }
}

export function totalsOf(trades: readonly ComparedTrade[]) {
  const invested = trades.reduce((sum, { totalInvest }) => sum + toNumber(totalInvest), 0)
  const pnl = trades.reduce((sum, { totalPNL }) => sum + totalPNL, 0)
  const byPnl = [...trades].sort((one, other) => other.totalPNL - one.totalPNL)
  const least = byPnl.at(-1)?.totalPNL
  const best = byPnl[0]
  const worst = trades.find(({ totalPNL }) => totalPNL === least)
  return { invested, pnl, percent: percentOf(pnl, invested), best, worst: worst === best ? undefined : worst }
}

/** Works out the length of each trade's bar, in percent. A small result keeps a bar that can be seen. */
export function barWidths(trades: readonly ComparedTrade[]): number[] {
  const largest = Math.max(...trades.map(({ totalPNL }) => Math.abs(totalPNL))) || 1
  return trades.map(({ totalPNL }) => (totalPNL ? Math.max(20, (Math.abs(totalPNL) / largest) * 100) : 0))
}
