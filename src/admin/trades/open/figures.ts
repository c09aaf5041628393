import { formatMoney, formatRupee, percentOf, toNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { AdminTradeRow } from '@/types/remote/admin/trades'

/** Writes a result as "+₹1,250.00" and "(+2.50%)", a loss as "₹-80.00" and "(-1.20%)". */
function resultTexts(pnl: number, percent: number) {
  // A percentage that rounds to zero has no minus.
  const rounded = percent.toFixed(2).replace(/^-(?=0\.00$)/, '')
  return {
    amount: formatMoney(pnl, { sign: 'always', minusPlace: 'after' }),
    share: `(${pnl >= 0 ? '+' : ''}${rounded}%)`,
    tone: signTone(pnl),
  }
}

export function resultOf({ totalPNL, totalInvest }: AdminTradeRow) {
  const pnl = toNumber(totalPNL)
  return resultTexts(pnl, (pnl / (toNumber(totalInvest) || 1)) * 100)
}

const sumOf = (trades: readonly AdminTradeRow[], field: 'totalInvest' | 'totalPNL') =>
  trades.reduce((sum, trade) => sum + toNumber(trade[field]), 0)

/** The figures of all trades together, for the tiles above the table. */
export function summaryOf(trades: readonly AdminTradeRow[]) {
  const invested = sumOf(trades, 'totalInvest')
  const pnl = sumOf(trades, 'totalPNL')
  const { amount, share, tone } = resultTexts(pnl, percentOf(pnl, invested))
  const won = trades.filter(({ totalPNL }) => toNumber(totalPNL) > 0).length
  return [
    { label: 'Invested', value: formatRupee(invested) },
    { label: 'Net P&L', value: `${amount} ${share}`, tone },
    { label: 'Trades', value: trades.length },
    { label: 'Win', value: `${percentOf(won, trades.length).toFixed(1)}%` },
  ]
}
