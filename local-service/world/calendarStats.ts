import { dayNumber, dayText, parseDay, weekday } from './calendar'
import { openedIn, sumOf } from './figures'
import type { Position } from './positions'
import { tradingDaysOf } from './tradingDays'
import type { World } from './world'

const monthOf = (day: number) => dayText(day).slice(0, 7)
const firstOf = (month: string) => parseDay(`${month}-01`)

export const monthLabel = (day: number) =>
  new Date(day * 86_400_000).toLocaleDateString('en-IN', { month: 'long', year: 'numeric', timeZone: 'UTC' })

/**
 * The results of a month, day by day, as a calendar whose weeks begin on Sunday. Without a month it is the present one.
 */
export function calendarStats(world: World, positions: Position[], month: string | null) {
  const today = dayNumber(world.time())
  const first = firstOf(month ?? '') || firstOf(monthOf(today))
  const next = firstOf(monthOf(first + 31))
  const days = tradingDaysOf(world, openedIn(positions, { from: first, to: next - 1 }))
  const byDate = new Map(days.map((day) => [day.date, day]))

  const cellOf = (day: number) => {
    if (day < first || day >= next) return null
    const traded = byDate.get(dayText(day))
    return {
      day: day - first + 1,
      pnl: traded?.pnl ?? null,
      trade_count: traded?.trade_count ?? 0,
      is_today: day === today,
    }
  }
  const sunday = first - weekday(first)
  const weeks = Array.from({ length: Math.ceil((next - sunday) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, place) => cellOf(sunday + week * 7 + place)),
  )
  return {
    summary: {
      total_pnl: days.at(-1)?.cumulative_pnl ?? 0,
      total_trades: sumOf(days.map(({ trade_count }) => trade_count)),
      profitable_days: days.filter(({ pnl }) => pnl > 0).length,
      loss_days: days.filter(({ pnl }) => pnl < 0).length,
      active_days: days.length,
    },
    weeks,
    month_label: monthLabel(first),
    prev_month: monthOf(first - 1),
    next_month: monthOf(next),
    chartData: {
      dailyPnl: days.map(({ date, pnl }) => ({ date, pnl })),
      cumulativePnl: days.map(({ date, cumulative_pnl }) => ({ date, cumulative_pnl })),
    },
  }
}
