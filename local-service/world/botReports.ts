import type { TimeRange } from '@/types/market'
import type { BotDailyReport, BotTimeLogPoint, MarketDayBucket, ProfitabilityBucket } from '@/types/botReports'
import { dayNumber, shortDate, timeText, weekday } from './calendar'
import { bucketOf, openedIn } from './figures'
import type { Position } from './positions'
import { pointsOf } from './quotes'
import { money } from './random'
import { runningPnl } from './runningPnl'
import type { World } from './world'

/**
 * A bot's result on a day. The reports split these results by day, weekday and date, and each split adds up to the
 * bot's net P&L.
 */
interface Day {
  day: number
  pnl: number
}

const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']
const WORKING_WEEK = [1, 2, 3, 4, 5, 6, 0]
const DATES = Array.from({ length: 31 }, (_, place) => place + 1)

const dateOf = (day: number) => new Date(day * 86_400_000).getUTCDate()
const sum = (amounts: number[]) => money(amounts.reduce((total, amount) => total + amount, 0))

function daysOf(world: World, positions: Position[]): Day[] {
  const days = [...new Set(positions.map(({ openedAt }) => dayNumber(openedAt)))].sort((one, other) => one - other)
  return days.map((day) => ({ day, pnl: bucketOf(world, openedIn(positions, { from: day, to: day })).totalPnL }))
}

export const dailyReports = (world: World, positions: Position[]): BotDailyReport[] =>
  daysOf(world, positions).map(({ day, pnl }) => ({ dateLabel: shortDate(day).slice(0, -5), totalProfitAndLoss: pnl }))

function bucket(day: string | number, dayShort: string, days: Day[]): ProfitabilityBucket {
  const results = days.map(({ pnl }) => pnl)
  const wins = results.filter((pnl) => pnl > 0)
  const losses = results.filter((pnl) => pnl < 0)
  const total = sum(results)
  return {
    day,
    dayShort,
    totalProfitAndLoss: total,
    averageProfitAndLoss: results.length ? money(total / results.length) : 0,
    count: results.length,
    profitableDays: wins.length,
    lossDays: losses.length,
    maxProfit: wins.length ? Math.max(...wins) : null,
    maxLoss: losses.length ? Math.min(...losses) : null,
  }
}

export function weekdayReports(world: World, positions: Position[]): ProfitabilityBucket[] {
  const days = daysOf(world, positions)
  return WORKING_WEEK.map((place) => {
    const name = WEEKDAYS[place] ?? ''
    return bucket(
      name,
      name.slice(0, 3),
      days.filter(({ day }) => weekday(day) === place),
    )
  })
}

export function monthDayReports(world: World, positions: Position[]): ProfitabilityBucket[] {
  const days = daysOf(world, positions)
  return DATES.map((date) =>
    bucket(
      date,
      String(date),
      days.filter(({ day }) => dateOf(day) === date),
    ),
  )
}

export function marketReports(world: World, positions: Position[]) {
  const split = (dayShort: string, belongs: (day: number) => boolean): MarketDayBucket => {
    const own = positions.filter(({ openedAt }) => belongs(dayNumber(openedAt)))
    const markets = [...new Set(own.map(({ contract }) => contract.index.key))]
    const resultOf = (key: string) =>
      bucketOf(
        world,
        own.filter(({ contract }) => contract.index.key === key),
      ).totalPnL
    return {
      dayShort,
      count: new Set(own.map(({ openedAt }) => dayNumber(openedAt))).size,
      markets: Object.fromEntries(markets.map((key) => [key, resultOf(key)])),
    }
  }
  return {
    dayOfWeek: WORKING_WEEK.map((place) => split(WEEKDAYS[place]?.slice(0, 3) ?? '', (day) => weekday(day) === place)),
    monthDay: DATES.map((date) => split(String(date), (day) => dateOf(day) === date)),
  }
}

/** How today's result has changed over the last part of the session. */
export function timeLogs(world: World, positions: Position[], range: TimeRange): BotTimeLogPoint[] {
  const time = world.time()
  const todays = openedIn(positions, { from: dayNumber(time), to: dayNumber(time) })
  if (!todays.length) return []
  const points = pointsOf((at) => runningPnl(world, todays, at), time, range)
  return points.map(({ ltp, timestamp }) => ({ time: timeText(timestamp), profit: ltp }))
}
