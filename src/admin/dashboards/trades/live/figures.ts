import { toNumber } from '@/shared/formatters'
import { formatDay, TIME_FORMS } from '@/shared/times'
import type { MarketOverviewRow, ReportTotals } from '@/types/brenloDashboard'
import type { Report, TradeTotals } from '../totals'

const NONE = { total_trades: 0, profit_trades: 0, loss_trades: 0, total_profit: 0, total_loss: 0, total_pnl: 0 }

const USUAL_MARKETS: MarketOverviewRow[] = [
  { key: 'bank_nifty', label: 'Bank Nifty', win_rate: 0, ...NONE },
  { key: 'nifty', label: 'Nifty', win_rate: 0, ...NONE },
  { key: 'sensex', label: 'Sensex', win_rate: 0, ...NONE },
]

const sum = (amounts: readonly unknown[]) => amounts.reduce<number>((total, one) => total + toNumber(one), 0)
const rounded = (amount: number) => Math.round(amount * 100) / 100
export const shortDay = (date: string) => (date ? formatDay(date, TIME_FORMS.shortDay) : '')

interface LiveTradeTotals
  extends ReportTotals, Pick<TradeTotals, 'best_trade_pnl' | 'worst_trade_pnl' | 'target_profit_crossed'> {}

/** The headline figures. The timeline's go before the summary's, also a zero; here a loss keeps its sign. */
function liveTotalsOf(report: Report): LiveTradeTotals {
  const { summary } = report ?? {}
  const timeline = report?.chartData?.timelineSummary
  const told = (name: keyof ReportTotals) => toNumber(timeline?.[name] ?? summary?.[name])
  return {
    total_trades: told('total_trades'),
    profit_trades: toNumber(timeline?.profit_trades ?? summary?.profit_trades ?? summary?.profitable_trades),
    loss_trades: toNumber(timeline?.loss_trades ?? summary?.loss_trades ?? summary?.losing_trades),
    win_rate: told('win_rate'),
    total_net_pnl: told('total_net_pnl'),
    total_profit: told('total_profit'),
    total_loss: told('total_loss'),
    best_trade_pnl: toNumber(summary?.best_trade_pnl),
    worst_trade_pnl: toNumber(summary?.worst_trade_pnl),
    target_profit_crossed: toNumber(summary?.target_profit_crossed),
  }
}

/** Gains over losses; 99 stands for gains alone. */
function pnlRatioOf(total_profit: number, total_loss: number): number {
  if (total_loss) return total_profit / Math.abs(total_loss)
  return total_profit > 0 ? 99 : 0
}

/** What the live dashboard works out of a report. Its averages count open trades too. */
export function liveFiguresOf(report: Report) {
  const totals = liveTotalsOf(report)
  const { marketOverview, pnlChartsIgnoresDateMode, cePeDistribution7d, sevenDayTimeline } = report?.chartData ?? {}
  const days = pnlChartsIgnoresDateMode?.dailyPnl ?? []
  const splits = cePeDistribution7d ?? []
  const trades = sum(days.map(({ trade_count }) => trade_count))
  const [first, last] = [days[0]?.date, days.at(-1)?.date]
  return {
    ...totals,
    averagePnl: totals.total_trades ? totals.total_net_pnl / totals.total_trades : 0,
    pnlRatio: pnlRatioOf(totals.total_profit, totals.total_loss),
    markets: (marketOverview?.length ? marketOverview : USUAL_MARKETS).filter(({ key }) => key !== 'fusion'),
    days: days.length,
    profitDays: days.filter(({ pnl }) => toNumber(pnl) > 0).length,
    lossDays: days.filter(({ pnl }) => toNumber(pnl) < 0).length,
    closingTotal: toNumber(pnlChartsIgnoresDateMode?.cumulativePnl?.at(-1)?.cumulative_pnl),
    ceTotal: sum(splits.map(({ ce_trades }) => ce_trades)),
    peTotal: sum(splits.map(({ pe_trades }) => pe_trades)),
    totalInvested: sum(days.map(({ investment }) => investment)),
    dailyAverages: days
      .filter(({ trade_count }) => toNumber(trade_count) > 0)
      .map(({ date, pnl, trade_count }) => ({
        day: shortDay(date),
        average: rounded(toNumber(pnl) / toNumber(trade_count)),
      })),
    overallAverage: trades ? rounded(sum(days.map(({ pnl }) => pnl)) / trades) : 0,
    dailyWinRates: (sevenDayTimeline ?? []).map(({ date, win_rate }) => ({
      day: typeof date === 'string' ? shortDay(date) : '',
      rate: toNumber(win_rate),
    })),
    coveredDays: first && last ? `${first} to ${last}` : null,
    includesToday: pnlChartsIgnoresDateMode?.includes_live_today === true,
  }
}

export type LiveFigures = ReturnType<typeof liveFiguresOf>
