import { profitFactorOf, tradingDaysOf, type TradingDay } from './tradingDays'
import { percentOf, sumOf } from './figures'
import type { Position } from './positions'
import { money } from './random'
import type { World } from './world'

const average = (amounts: number[]) => (amounts.length ? money(sumOf(amounts) / amounts.length) : 0)

/** The result of each day that has trades. */
export function dailyPnl(world: World, positions: Position[]) {
  const days = tradingDaysOf(world, positions)
  return {
    summary: summaryOf(days),
    chartData: {
      dailyPnl: days.map(({ date, pnl, trade_count, investment }) => ({ date, pnl, trade_count, investment })),
      cumulativePnl: days.map(({ date, cumulative_pnl }) => ({ date, cumulative_pnl })),
    },
  }
}

function summaryOf(rows: TradingDay[]) {
  const results = rows.map(({ pnl }) => pnl)
  const wins = results.filter((pnl) => pnl > 0)
  const losses = results.filter((pnl) => pnl < 0)
  const streaks = streaksOf(results)
  const longest = (kind: Kind) =>
    Math.max(0, ...streaks.filter((streak) => streak.kind === kind).map(({ days }) => days))
  const running = streaks.at(-1)
  const byResult = [...rows].sort((one, other) => other.pnl - one.pnl)
  const dayResult = (day: TradingDay | undefined) => ({ pnl: day?.pnl ?? 0, date: day?.date ?? null })
  return {
    total_days: rows.length,
    profitable_days: wins.length,
    loss_days: losses.length,
    breakeven_days: rows.length - wins.length - losses.length,
    total_pnl: sumOf(results),
    total_investment: sumOf(rows.map(({ investment }) => investment)),
    avg_daily_pnl: average(results),
    win_rate: percentOf(wins.length, rows.length),
    profit_factor: profitFactorOf(results),
    current_streak: running?.kind ? running.days : 0,
    current_streak_type: running?.kind ?? null,
    longest_profit_streak: longest('profit'),
    longest_loss_streak: longest('loss'),
    best_day: dayResult(byResult[0]),
    worst_day: dayResult(byResult.at(-1)),
    avg_profit_on_win_days: average(wins),
    avg_loss_on_loss_days: Math.abs(average(losses)),
  }
}

type Kind = 'profit' | 'loss' | null

function streaksOf(results: number[]) {
  const streaks: { kind: Kind; days: number }[] = []
  for (const pnl of results) {
    const kind = pnl > 0 ? 'profit' : pnl < 0 ? 'loss' : null
    const last = streaks.at(-1)
    if (last?.kind === kind) last.days++
    else streaks.push({ kind, days: 1 })
  }
  return streaks
}
