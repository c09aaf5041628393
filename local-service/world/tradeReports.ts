import type {
  DayReport,
  ExtremeDays,
  OpenTradesStatus,
  RunningPnlPoint,
  TradeActivity,
  TypeSplit,
  WeekReport,
} from '@/types/tradeReports'
import { outcomesOf, totalsOf, type Outcome } from './marketTrades'
import { dayNumber, dayText, daysUpTo, shortDate, weekday } from './calendar'
import { bucketOf, isOpen, sumOf } from './figures'
import { groupBy } from './groupBy'
import { figuresAt, type Position } from './positions'
import { tradingDaysOf } from './tradingDays'
import type { World } from './world'

/** Names of weekdays. In all reports here, a trade belongs to the day on which it was opened. */
const NAMES = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']
const DAY = 86_400_000

const dayOf = ({ openedAt }: Position) => dayNumber(openedAt)
/** A day without its year. */
const labelOf = (day: number) => shortDate(day).slice(0, -5)

/** The results of the last days, oldest first, including days without trading. */
export function dailyReports(world: World, positions: Position[], count: number): DayReport[] {
  const byDay = new Map(groupBy(outcomesOf(world, positions), ({ position }) => dayOf(position)))
  return daysUpTo(dayNumber(world.time()), count).map((day) => {
    const { total_profit, total_loss, total_net_pnl } = totalsOf(byDay.get(day) ?? [])
    return {
      date: dayText(day),
      dayName: NAMES[weekday(day)] ?? '',
      dateFormatted: labelOf(day),
      profit: total_profit,
      loss: total_loss,
      net: total_net_pnl,
    }
  })
}

/** The results of the last weeks from Monday to Friday, this week first. */
export function weeklyReports(world: World, positions: Position[], count: number): WeekReport[] {
  const today = dayNumber(world.time())
  const thisMonday = today - ((weekday(today) + 6) % 7)
  return Array.from({ length: count }, (_, place) => {
    const monday = thisMonday - 7 * place
    const own = positions.filter((position) => dayOf(position) >= monday && dayOf(position) < monday + 7)
    return { period: `${labelOf(monday)} – ${labelOf(monday + 4)}`, netRaw: bucketOf(world, own).totalPnL }
  })
}

export function extremeDays(world: World, positions: Position[], count: number): ExtremeDays {
  const first = dayText(dayNumber(world.time()) - count + 1)
  const days = tradingDaysOf(world, positions)
    .filter(({ date }) => date >= first)
    .sort((one, other) => other.pnl - one.pnl)
  const best = days.find(({ pnl }) => pnl > 0)
  const worst = days.findLast(({ pnl }) => pnl < 0)
  const dateOf = (day?: { date: string }) => (day ? shortDate(Date.parse(day.date) / DAY) : '')
  return {
    maxProfitAmount: best?.pnl ?? 0,
    maxProfitDateFormatted: dateOf(best),
    maxLossAmount: worst?.pnl ?? 0,
    maxLossDateFormatted: dateOf(worst),
  }
}

/** For each of the last days, the result of all trades up to then. */
export const runningPnl = (world: World, positions: Position[], count: number): RunningPnlPoint[] =>
  tradingDaysOf(world, positions)
    .slice(-count)
    .map(({ date, cumulative_pnl }) => ({
      dayName: labelOf(Date.parse(date) / DAY),
      cumulativePnl: cumulative_pnl,
    }))

const countOf = (positions: Position[], type: 'CE' | 'PE') =>
  positions.filter(({ contract }) => contract.type === type).length

export const typeSplit = (positions: Position[]): TypeSplit => ({
  ceData: { totalTrades: countOf(positions, 'CE') },
  peData: { totalTrades: countOf(positions, 'PE') },
})

function averageHold(world: World, positions: Position[]): string {
  const held = positions.map((position) => figuresAt(position, world.time()) - position.openedAt)
  return `${positions.length ? Math.round(sumOf(held) / positions.length / 60_000) : 0} min`
}

export function tradeActivity(world: World, positions: Position[]): TradeActivity {
  const time = world.time()
  const since = (days: number) => positions.filter(({ openedAt }) => openedAt > time - days * DAY).length
  const closed = positions.filter((position) => !isOpen(position))
  const outcomes = outcomesOf(world, closed)
  const results = outcomes.map(({ pnl }) => pnl)
  return {
    last24HoursTrades: since(1),
    last7DaysTrades: since(7),
    avgHoldTimeFormatted: averageHold(world, closed),
    ...streakOf(outcomes),
    largestWin: results.reduce((best, pnl) => Math.max(best, pnl), 0),
    largestLoss: results.reduce((worst, pnl) => Math.min(worst, pnl), 0),
  }
}

/** How many of the last closed trades have ended alike, all won or all lost. */
function streakOf(closed: Outcome[]): Pick<TradeActivity, 'currentStreak' | 'currentStreakType'> {
  const latest = [...closed]
    .sort((one, other) => Number(other.position.closedAt) - Number(one.position.closedAt))
    .map(({ pnl }) => Math.sign(pnl))
  const sign = latest[0] ?? 0
  if (!sign) return { currentStreak: 0, currentStreakType: null }
  const end = latest.findIndex((other) => other !== sign)
  return { currentStreak: end < 0 ? latest.length : end, currentStreakType: sign > 0 ? 'win' : 'loss' }
}

export function openStatus(world: World, positions: Position[]): OpenTradesStatus {
  const open = positions.filter(isOpen)
  const { capital, totalPnL } = bucketOf(world, open)
  return {
    openTradesCount: open.length,
    totalOpenInvest: capital,
    totalUnrealizedPnl: totalPnL,
    activeBotsCount: world.bots.filter(({ status }) => status).length,
    ceOpenTrades: countOf(open, 'CE'),
    peOpenTrades: countOf(open, 'PE'),
    avgHoldTimeFormatted: averageHold(world, open),
  }
}
