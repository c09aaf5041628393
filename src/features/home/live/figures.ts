import { recordsOf } from '@/shared/answers/rows'
import { magnitude, toNumber } from '@/shared/formats/formatters'
import { formatDay, TIME_FORMS } from '@/shared/formats/times'
import type { MarketTradeReport, MarketOverviewRow, ReportedTrade, ReportTotals } from '@/types/marketTradeReport'

/** The service's report; null until it has loaded. */
export type Answer = MarketTradeReport | null

const NO_TOTALS: ReportTotals = {
  total_trades: 0,
  profit_trades: 0,
  loss_trades: 0,
  win_rate: 0,
  total_net_pnl: 0,
  total_profit: 0,
  total_loss: 0,
}

/** Writes a number without its sign: for counts, and for amounts whose sign stands before the rupee sign. */
export const count = magnitude.fine

export function totalsOf(answer: Answer): ReportTotals {
  const { summary, chartData } = answer ?? {}
  const told = (name: keyof ReportTotals) => toNumber(chartData?.timelineSummary?.[name] ?? summary?.[name])
  return {
    total_trades: told('total_trades'),
    profit_trades: told('profit_trades'),
    loss_trades: told('loss_trades'),
    win_rate: told('win_rate'),
    total_net_pnl: told('total_net_pnl'),
    total_profit: told('total_profit'),
    total_loss: told('total_loss'),
  }
}

export const averageOf = ({ total_net_pnl, total_trades }: ReportTotals) =>
  total_trades ? total_net_pnl / total_trades : 0

/** Divides gains by losses. Without a loss there is no such number: 99 stands for gains alone. */
export function pnlRatioOf({ total_profit, total_loss }: ReportTotals): number {
  if (total_loss) return total_profit / Math.abs(total_loss)
  return total_profit > 0 ? 99 : 0
}

const noResult = (key: string, label: string): MarketOverviewRow => {
  const { total_net_pnl, ...none } = NO_TOTALS
  return { key, label, ...none, total_pnl: total_net_pnl }
}

const USUAL_MARKETS = [noResult('bank_nifty', 'Bank Nifty'), noResult('nifty', 'Nifty'), noResult('sensex', 'Sensex')]

function marketsIn(answer: Answer): Map<string, MarketOverviewRow> {
  const told = recordsOf(answer?.chartData?.marketOverview)
  return new Map(
    (told.length ? told : USUAL_MARKETS).filter(({ key }) => key !== 'fusion').map((row) => [row.key, row]),
  )
}

/** Lists each market's result today beside that of all days. Today's markets come first, in their order. */
export function marketRows(today: Answer, overall: Answer) {
  const now = marketsIn(today)
  const ever = marketsIn(overall)
  return [...new Set([...now.keys(), ...ever.keys()])].map((key) => {
    const label = now.get(key)?.label || ever.get(key)?.label || key
    return { key, label, sides: [now, ever].map((rows) => rows.get(key) ?? noResult(key, label)) }
  })
}

const SHOWN_TRADES = 5

/** Finds the trades of today, or the most recent ones of other days when there are none. */
export function tradeActivity(today: Answer, overall: Answer) {
  const todays = recordsOf(today?.chartData?.tradeList7d)
  const isToday = todays.length > 0
  const trades = isToday ? todays : recordsOf(overall?.chartData?.tradeList7d).slice(0, SHOWN_TRADES)
  const some = (sign: number) => trades.filter(({ pnl }) => Math.sign(toNumber(pnl)) === sign).slice(0, SHOWN_TRADES)
  return { isToday, isEmpty: !trades.length, profits: some(1), losses: some(-1) }
}

/**
 * Shortens the time of a trade, which the service writes as time of day, comma and date. Trades of today are told apart
 * by the time of day, others by the date.
 */
export function tradeStamp({ created_at }: Pick<ReportedTrade, 'created_at'>, isToday: boolean): string {
  if (!created_at) return '—'
  const [time = '', date = created_at] = created_at.split(',').map((part) => part.trim())
  return isToday ? time : date
}

export const FULL_DAY = { ...TIME_FORMS.date, day: '2-digit' } as const
const fullDay = (date: string) => formatDay(date, FULL_DAY)

export function periodLabel(days: { date: string }[]): string {
  const first = days[0]?.date
  const last = days.at(-1)?.date
  return first && last ? `${fullDay(first)} – ${fullDay(last)}` : 'No trading data'
}
