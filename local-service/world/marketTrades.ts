import type {
  MarketTradeReport,
  DayMarketPnl,
  DayMarketShare,
  MarketOverviewRow,
  ReportedTrade,
  TradeExtremes,
  ReportTotals,
  DailyTimelineRow,
} from '@/types/marketTradeReport'
import type { MarketKey } from '@/types/market'
import { dayNumber, dayText, serverTimeText, shortDate } from './calendar'
import { contractName } from './contracts'
import { isOpen, percentOf, sumOf } from './figures'
import { groupBy } from './groupBy'
import { isWithin, type Period } from './periods'
import { investedIn, pnlAt, type Position } from './positions'
import { money } from './random'
import type { World } from './world'

const MARKETS: { key: string; label: string; short: string; index?: MarketKey }[] = [
  { key: 'bank_nifty', label: 'Bank Nifty', short: 'BN', index: 'bank_nifty' },
  { key: 'nifty', label: 'Nifty', short: 'N50', index: 'nifty_50' },
  { key: 'sensex', label: 'Sensex', short: 'SX', index: 'sensex' },
]
/** Stands for all smaller indices together. */
const OTHERS = { key: 'fusion', label: 'Fusion', short: 'FUS' }

export const marketOf = ({ contract }: Position) => MARKETS.find(({ index }) => index === contract.index.key) ?? OTHERS

const SHOWN_DAYS = 7

/** A trade with its present result. */
export interface Outcome {
  position: Position
  pnl: number
}

interface Day {
  told: DailyTimelineRow
  outcomes: Outcome[]
}

export function outcomesOf(world: World, positions: Position[]): Outcome[] {
  const time = world.time()
  return positions.map((position) => ({ position, pnl: pnlAt(position, world.prices, time) }))
}

/**
 * The trades of a period in totals, by market and by day. Unless `isDated`, the days shown are the last ones with
 * trades, whatever the period.
 */
export function marketTrades(world: World, ever: Outcome[], period: Period, isDated = false): MarketTradeReport {
  const time = world.time()
  const asked = ever.filter(({ position }) => isWithin(period, dayNumber(position.openedAt)))
  const totals = totalsOf(asked)
  const series = daysOf(isDated ? asked : ever)
  const shown = isDated ? series : series.slice(-SHOWN_DAYS)
  const days = shown.map(({ told }) => told)

  return {
    summary: { ...totals, ...extremesOf(asked) },
    chartData: {
      timelineSummary: {
        ...totals,
        period_start: isDated ? dayText(period.from) : (days[0]?.date ?? null),
        period_end: isDated ? dayText(period.to) : (days.at(-1)?.date ?? null),
      },
      marketOverview: [...MARKETS, OTHERS].map(({ key, label }) => marketResult(key, label, asked)),
      sevenDayTimeline: days,
      cePeDistribution7d: days.map(({ date, label, ce_trades, pe_trades }) => ({ date, label, ce_trades, pe_trades })),
      investedAmount7d: days.map(({ label, total_invested }) => ({ label, value: total_invested })),
      dailyMarketPnl: shown.map(marketPnlOf),
      dailyMarketShare: shown.map(marketShareOf),
      tradeList7d: newestFirst(asked).map((outcome) => toReported(world, outcome)),
      pnlChartsIgnoresDateMode: {
        dailyPnl: series.map(({ told: { date, total_pnl, total_trades, total_invested, win_rate } }) => ({
          date,
          pnl: total_pnl,
          trade_count: total_trades,
          investment: total_invested,
          win_rate,
        })),
        cumulativePnl: series.map(({ told: { date, cumulative_pnl } }) => ({ date, cumulative_pnl })),
        includes_live_today: series.at(-1)?.told.date === dayText(dayNumber(time)),
      },
    },
  }
}

export const newestFirst = (outcomes: Outcome[]) =>
  [...outcomes].sort((one, other) => other.position.openedAt - one.position.openedAt)

/** Totals of trades. Only closed ones are won or lost; open ones count with their present result. */
export function totalsOf(outcomes: Outcome[]): ReportTotals {
  const closed = outcomes.filter(({ position }) => !isOpen(position))
  const won = closed.filter(({ pnl }) => pnl > 0).length
  const lost = closed.filter(({ pnl }) => pnl < 0).length
  const results = outcomes.map(({ pnl }) => pnl)
  return {
    total_trades: outcomes.length,
    profit_trades: won,
    loss_trades: lost,
    win_rate: percentOf(won, closed.length),
    total_net_pnl: sumOf(results),
    total_profit: sumOf(results.filter((pnl) => pnl > 0)),
    total_loss: sumOf(results.filter((pnl) => pnl < 0)),
  }
}

export const brokenEven = (outcomes: Outcome[]) =>
  outcomes.filter(({ position, pnl }) => !isOpen(position) && pnl === 0).length

function extremesOf(outcomes: Outcome[]): TradeExtremes {
  const results = outcomes.map(({ pnl }) => pnl).sort((one, other) => other - one)
  return {
    best_trade_pnl: results[0] ?? 0,
    worst_trade_pnl: results.at(-1) ?? 0,
    trade_closed_with_safe_mode: outcomes.filter(({ position }) => position.closedWithSafeMode).length,
  }
}

const ofMarket = (outcomes: Outcome[], key: string) => outcomes.filter(({ position }) => marketOf(position).key === key)

function marketResult(key: string, label: string, outcomes: Outcome[]): MarketOverviewRow {
  const { total_net_pnl, ...rest } = totalsOf(ofMarket(outcomes, key))
  return { key, label, ...rest, total_pnl: total_net_pnl }
}

const marketPnlOf = ({ told: { label }, outcomes }: Day): DayMarketPnl => {
  const pnl = (key: string) => totalsOf(ofMarket(outcomes, key)).total_net_pnl
  return { label, nifty_pnl: pnl('nifty'), bank_nifty_pnl: pnl('bank_nifty'), sensex_pnl: pnl('sensex') }
}

function marketShareOf({ told: { date }, outcomes }: Day): DayMarketShare {
  const shares = [...MARKETS, OTHERS].map(({ key }) => {
    const { total_trades, total_profit, total_loss } = totalsOf(ofMarket(outcomes, key))
    return [key, { trades: total_trades, profit: total_profit, loss: -total_loss }]
  })
  return { date, ...Object.fromEntries(shares) }
}

/** The days that have trades, oldest first. A trade belongs to the day on which it was opened. */
function daysOf(all: Outcome[]): Day[] {
  let sum = 0
  return groupBy(all, ({ position }) => dayNumber(position.openedAt))
    .sort(([one], [other]) => one - other)
    .map(([day, outcomes]) => {
      const { total_trades, profit_trades, loss_trades, win_rate, total_net_pnl } = totalsOf(outcomes)
      const count = (type: string) => outcomes.filter(({ position }) => position.contract.type === type).length
      sum = money(sum + total_net_pnl)
      const told = {
        date: dayText(day),
        label: shortDate(day).slice(0, -5),
        total_trades,
        profit_trades,
        loss_trades,
        win_rate,
        ce_trades: count('CE'),
        pe_trades: count('PE'),
        total_invested: sumOf(outcomes.map(({ position }) => investedIn(position))),
        total_pnl: total_net_pnl,
        cumulative_pnl: sum,
      }
      return { told, outcomes }
    })
}

export function toReported(world: World, { position, pnl }: Outcome): ReportedTrade {
  const { bot, contract, id, isSell, openedAt } = position
  const market = marketOf(position)
  return {
    trade_id: id,
    market: market.key,
    market_short: market.short,
    market_label: market.label,
    user_id: bot.userId,
    user_name: world.person(bot.userId)?.name ?? '',
    bot_id: bot.id,
    bot_name: bot.name,
    derivative_name: contractName(contract),
    side: isSell ? 'SELL' : 'BUY',
    invested: investedIn(position),
    pnl,
    result: pnl > 0 ? 'profit' : 'loss',
    created_at: serverTimeText(openedAt),
  }
}
