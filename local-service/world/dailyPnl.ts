import { dayNumber, dayText } from './calendar'
import { bucketOf, openedIn, percentOf } from './figures'
import type { Period } from './periods'
import type { Position } from './positions'
import { money } from './random'
import type { World } from './world'

interface Day {
  date: string
  pnl: number
  trade_count: number
  investment: number
}

const sum = (amounts: number[]) => money(amounts.reduce((total, amount) => total + amount, 0))
const average = (amounts: number[]) => (amounts.length ? money(sum(amounts) / amounts.length) : 0)

/** P&L day by day, of the days that have trades. A trade belongs to the day on which it was opened. */
export function dailyPnl(world: World, positions: Position[], period: Period) {
  const inPeriod = openedIn(positions, period)
  const days = [...new Set(inPeriod.map(({ openedAt }) => dayNumber(openedAt)))].sort((one, other) => one - other)
  const rows = days.map((day): Day => {
    const { totalPnL, totalTrades, capital } = bucketOf(world, openedIn(inPeriod, { from: day, to: day }))
    return { date: dayText(day), pnl: totalPnL, trade_count: totalTrades, investment: capital }
  })
  const cumulativePnl = rows.map(({ date }, place) => ({
    date,
    cumulative_pnl: sum(rows.slice(0, place + 1).map(({ pnl }) => pnl)),
  }))
  return { summary: summaryOf(rows), chartData: { dailyPnl: rows, cumulativePnl } }
}

function summaryOf(rows: Day[]) {
  const results = rows.map(({ pnl }) => pnl)
  const wins = results.filter((pnl) => pnl > 0)
  const losses = results.filter((pnl) => pnl < 0)
  const streaks = streaksOf(results)
  const longest = (kind: Kind) =>
    Math.max(0, ...streaks.filter((streak) => streak.kind === kind).map(({ days }) => days))
  const running = streaks.at(-1)
  const byResult = [...rows].sort((one, other) => other.pnl - one.pnl)
  const dayResult = (day: Day | undefined) => ({ pnl: day?.pnl ?? 0, date: day?.date ?? null })
  return {
    total_days: rows.length,
    profitable_days: wins.length,
    loss_days: losses.length,
    breakeven_days: rows.length - wins.length - losses.length,
    total_pnl: sum(results),
    total_investment: sum(rows.map(({ investment }) => investment)),
    avg_daily_pnl: average(results),
    win_rate: percentOf(wins.length, rows.length),
    profit_factor: losses.length ? money(sum(wins) / -sum(losses)) : 0,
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
