import { formatOpenHoldingTime } from '@/features/trades/widgets/tradeFigures'
import { formatMoney, formatRupee, toNumber } from '@/shared/formatters'
import { signTone } from '@/shared/tones'
import type { AdminTradeRow } from '@/types/remote/admin/trades'
import type { Column } from '@/ui/columns'

/** +₹1,250.00 (+2.50%), ₹-80.00 (-1.20%) */
function resultText(pnl: number, percent: number): string {
  const amount = formatMoney(pnl, { sign: 'always', minusPlace: 'after' })
  return `${amount} (${pnl >= 0 ? '+' : ''}${percent.toFixed(2)}%)`
}

const sumOf = (trades: readonly AdminTradeRow[], field: 'totalInvest' | 'totalPNL') =>
  trades.reduce((sum, trade) => sum + toNumber(trade[field]), 0)

/** All trades together. */
export function summaryOf(trades: readonly AdminTradeRow[]) {
  const [invested, pnl] = [sumOf(trades, 'totalInvest'), sumOf(trades, 'totalPNL')]
  const won = trades.filter(({ totalPNL }) => toNumber(totalPNL) > 0).length
  return [
    { label: 'Invested', value: formatRupee(invested) },
    { label: 'Net P&L', value: resultText(pnl, invested > 0 ? (pnl / invested) * 100 : 0), tone: signTone(pnl) },
    { label: 'Trades', value: trades.length },
    { label: 'Win', value: `${(trades.length ? (won / trades.length) * 100 : 0).toFixed(1)}%` },
  ]
}

function tradeResult(value: unknown, { totalInvest }: AdminTradeRow): string {
  const pnl = toNumber(value)
  return resultText(pnl, (pnl / (toNumber(totalInvest) || 1)) * 100)
}

export const openColumns: Column<AdminTradeRow>[] = [
  { name: 'userName', label: 'User' },
  { name: 'derivativeName', label: 'Trade Name', isTitle: true },
  { name: 'flags', label: 'Flags', value: () => undefined },
  { name: 'isSell', label: 'Type' },
  { name: 'isLive', label: 'Mode' },
  { name: 'totalInvest', label: 'Invested', num: true, format: formatRupee },
  { name: 'totalPNL', label: 'P&L', num: true, strong: true, format: tradeResult, tone: signTone },
  {
    name: 'holdingInMinutes',
    label: 'Holding',
    num: true,
    value: ({ holdingInMinutes }) => formatOpenHoldingTime(holdingInMinutes),
  },
]
