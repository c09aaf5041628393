import type { MarketTradeReport, RecentTradeRow } from '@/types/marketTradeReport'
import type { Args } from '../http/args'
import { check } from '../http/refusal'
import { marketTrades, newestFirst, outcomesOf, toReported, type Outcome } from '../world/marketTrades'
import { dayNumber, dayText, parseDay } from '../world/calendar'
import { isOpen, resultOf } from '../world/figures'
import { isWithin, periodOf, type Period } from '../world/periods'
import type { Position } from '../world/positions'
import { profitTargets } from '../world/profitTargets'
import type { World } from '../world/world'

const MOST_DAYS = 93
const RECENT = 25

/**
 * The days that staff ask for; without an end, the first day alone. The simulated market may stand at an earlier day
 * than the calendar: later dates then mean that day.
 */
function datesIn(world: World, args: Args): Period | null {
  const from = parseDay(args.text('tradeDateFrom') ?? '')
  if (Number.isNaN(from)) return null
  const to = parseDay(args.text('tradeDateTo') ?? '') || from
  check({
    tradeDateTo:
      (to < from && 'The last day lies before the first.') ||
      (to - from >= MOST_DAYS && `Choose a range of at most ${MOST_DAYS} days.`),
  })
  const latest = dayNumber(world.time())
  return { from: Math.min(from, latest), to: Math.min(to, latest) }
}

/** Returns a function that tells whether a trade passes the filters of a staff report. */
export function isAskedIn(args: Args) {
  const markets = args.list('botTypes')
  const isLive = args.text('isLive') === '1'
  const contractId = args.number('derivativesId')
  return ({ contract, isLive: isOwnMoney }: Position) =>
    (!isLive || isOwnMoney) &&
    (!markets?.length || markets.includes(contract.index.key)) &&
    (contractId === null || contract.id === contractId)
}

/** The market trade report for staff: the users' report with figures on profit targets. */
export function marketTradeReport(world: World, everything: Position[], args: Args): MarketTradeReport {
  const dates = datesIn(world, args)
  const period = dates ?? periodOf(dayNumber(world.time()), args.text('dateFor') ?? 'last_7_trading_days', null, null)
  const ever = outcomesOf(world, everything.filter(isAskedIn(args)))
  const asked = ever.filter(({ position }) => isWithin(period, dayNumber(position.openedAt)))
  const results = marketTrades(world, ever, period, dates !== null)
  const targets = profitTargets(world, asked)
  const to = args.text('tradeDateTo')
  return {
    summary: { ...results.summary, ...targets.summary },
    chartData: {
      ...results.chartData,
      ...targets.chartData,
      tradeDateFilter: dates && { from: dayText(dates.from), to },
    },
    recent_trades: newestFirst(asked)
      .slice(0, RECENT)
      .map((outcome) => toRecent(world, outcome)),
  }
}

function toRecent(world: World, outcome: Outcome): RecentTradeRow {
  const { trade_id, created_at, derivative_name, bot_name, user_id, user_name, invested, pnl } = toReported(
    world,
    outcome,
  )
  const isClosed = !isOpen(outcome.position)
  return {
    trade_id,
    created_at,
    derivative_name,
    bot_name,
    user_id,
    user_name,
    invested,
    pnl,
    is_live: outcome.position.isLive,
    result: isClosed ? resultOf(pnl, 'flat') : 'open',
    is_closed: isClosed,
  }
}
