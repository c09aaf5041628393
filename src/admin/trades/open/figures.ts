import { formatMoney, formatRupee, percentOf, toNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { AdminTradeRow } from '@/types/remote/admin/trades'

/** +₹1,250.00 and (+2.50%), ₹-80.00 and (-1.20%) */
const resultTexts = (pnl: number, percent: number) => ({
  amount: formatMoney(pnl, { sign: 'always', minusPlace: 'after' }),
  // What rounds to nothing has no minus.
  share: `(${pnl >= 0 ? '+' : ''}${percent.toFixed(2).replace(/^-(?=0\.00$)/, '')}%)`,
  tone: signTone(pnl),
})

export function resultOf({ totalPNL, totalInvest }: AdminTradeRow) {
  const pnl = toNumber(totalPNL)
  return resultTexts(pnl, (pnl / (toNumber(totalInvest) || 1)) * 100)
}

const sumOf = (trades: readonly AdminTradeRow[], field: 'totalInvest' | 'totalPNL') =>
  trades.reduce((sum, trade) => sum + toNumber(trade[field]), 0)

/** All trades together. */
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
