import type {
  BrenloDashboard,
  MarketResult,
  ReportedTrade,
  TradeTotals,
  TradingDayResult,
} from '@/types/brenloDashboard'
import type { MarketKey } from '@/types/market'
import { dayNumber, dayText, serverTimeText, shortDate } from './calendar'
import { contractName } from './contracts'
import { bucketOf, percentOf, sumOf } from './figures'
import { groupBy } from './groupBy'
import { investedIn, pnlAt, type Position } from './positions'
import { money } from './random'
import { tradingDaysOf } from './tradingDays'
import type { World } from './world'

/** The smaller Nifty indices count as Nifty. */
const MARKETS: { key: string; label: string; short: string; indices: MarketKey[] }[] = [
  { key: 'bank_nifty', label: 'Bank Nifty', short: 'BN', indices: ['bank_nifty'] },
  { key: 'nifty', label: 'Nifty', short: 'N50', indices: ['nifty_50', 'nifty_fin_service', 'nifty_mid_select'] },
  { key: 'sensex', label: 'Sensex', short: 'SX', indices: ['sensex'] },
]
const marketOf = ({ contract }: Position) => MARKETS.find(({ indices }) => indices.includes(contract.index.key))

const SHOWN_DAYS = 7

/** Trades of a period in totals, by market and by day. `ever` holds those of all days. */
export function brenloDashboard(world: World, positions: Position[], ever: Position[]): BrenloDashboard {
  const time = world.time()
  const resultOf = (position: Position) => pnlAt(position, world.prices, time)
  const totals = totalsOf(positions)
  const days = groupBy(ever, ({ openedAt }) => dayNumber(openedAt))
    .sort(([one], [other]) => one - other)
    .slice(-SHOWN_DAYS)
  const timeline = timelineOf(days)
  const series = tradingDaysOf(world, ever)

  return {
    summary: totals,
    chartData: {
      timelineSummary: {
        ...totals,
        period_start: timeline[0]?.date ?? null,
        period_end: timeline.at(-1)?.date ?? null,
      },
      marketOverview: MARKETS.map(({ key, label }) => marketResult(key, label)),
      sevenDayTimeline: timeline,
      cePeDistribution7d: timeline.map(({ date, label, ce_trades, pe_trades }) => ({
        date,
        label,
        ce_trades,
        pe_trades,
      })),
      investedAmount7d: timeline.map(({ label, total_invested }) => ({ label, value: total_invested })),
      tradeList7d: [...positions]
        .sort((one, other) => other.openedAt - one.openedAt)
        .map((position) => toReported(world, position)),
      pnlChartsIgnoresDateMode: {
        dailyPnl: series.map(({ date, pnl, trade_count, investment }) => ({ date, pnl, trade_count, investment })),
        cumulativePnl: series.map(({ date, cumulative_pnl }) => ({ date, cumulative_pnl })),
        includes_live_today: days.at(-1)?.[0] === dayNumber(time),
      },
    },
  }

  function totalsOf(some: Position[]): TradeTotals {
    const results = some.map(resultOf)
    const { totalPnL, totalTrades, positiveTradeCount, negativeTradeCount } = bucketOf(world, some)
    return {
      total_trades: totalTrades,
      profit_trades: positiveTradeCount,
      loss_trades: negativeTradeCount,
      win_rate: percentOf(positiveTradeCount, totalTrades),
      total_net_pnl: totalPnL,
      total_profit: sumOf(results.filter((pnl) => pnl > 0)),
      total_loss: sumOf(results.filter((pnl) => pnl < 0)),
    }
  }

  function marketResult(key: string, label: string): MarketResult {
    const { total_net_pnl, ...rest } = totalsOf(positions.filter((position) => marketOf(position)?.key === key))
    return { key, label, ...rest, total_pnl: total_net_pnl }
  }

  function timelineOf(opened: [day: number, positions: Position[]][]): TradingDayResult[] {
    let before = 0
    return opened.map(([day, some]) => {
      const { total_trades, profit_trades, loss_trades, win_rate, total_net_pnl } = totalsOf(some)
      const count = (type: string) => some.filter(({ contract }) => contract.type === type).length
      before = money(before + total_net_pnl)
      return {
        date: dayText(day),
        label: shortDate(day).slice(0, -5),
        total_trades,
        profit_trades,
        loss_trades,
        win_rate,
        ce_trades: count('CE'),
        pe_trades: count('PE'),
        total_invested: sumOf(some.map(investedIn)),
        total_pnl: total_net_pnl,
        cumulative_pnl: before,
      }
    })
  }
}

export function toReported(world: World, position: Position): ReportedTrade {
  const { bot, contract, id, isSell, openedAt } = position
  const market = marketOf(position)
  const pnl = pnlAt(position, world.prices, world.time())
  return {
    trade_id: id,
    market: market?.key ?? '',
    market_short: market?.short,
    market_label: market?.label ?? contract.index.name,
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
