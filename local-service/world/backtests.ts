import type { BacktestRun, BacktestTrade } from '@/types/backtest'
import type { BotRecord } from './bots'
import { dayText, sessionEnd, sessionStart, timeText } from './calendar'
import { contractName } from './contracts'
import { percentOf } from './figures'
import { figuresAt, investedIn, pnlAt, priceAt, type Position } from './positions'
import { chance, money } from './random'
import { outlastsSafeMode, planPosition, playOut, targetReached, totalPnl } from './tradePlans'
import type { World } from './world'

/** The recorded day and the bots for a replay. */
interface Plan {
  day: number
  bots: BotRecord[]
  /** Recorded frames between two evaluations of the bots. */
  every: number
  runsBots: boolean
}

/** A replay of a recorded day. It runs beside the market and touches no account. */
export interface Backtest {
  id: number
  userId: number
  day: number
  bots: BotRecord[]
  /** Real time, not the market's simulated one. */
  startedAt: number
  stoppedAt: number | null
  /** All trades of the day. They are known ahead, as prices are. */
  positions: Position[]
}

const SECOND = 1000
const FRAMES_PER_SECOND = 3.1
const QUEUE_TIME = 2 * SECOND
const STOP_TIME = 2 * SECOND
/** Milliseconds in which a whole day is replayed. */
export const REPLAY_TIME = 25 * SECOND

export const framesOf = (world: World, day: number) => 69_000 + Math.floor(chance(world.seed, day) * 900)

export function startBacktest(world: World, userId: number, plan: Plan): Backtest {
  const id = world.nextId()
  // Copies, since a bot may be changed or deleted later.
  const bots = plan.bots.map((bot) => ({ ...bot }))
  const positions = plan.runsBots ? bots.flatMap((bot) => tradesOn(world, bot, plan)) : []
  positions.sort((one, other) => one.openedAt - other.openedAt)
  positions.forEach((position, place) => (position.id = place + 1))
  const backtest = { id, userId, day: plan.day, bots, startedAt: world.now(), stoppedAt: null, positions }
  world.backtests.unshift(backtest)
  return backtest
}

/** The trades that a bot makes when the day is replayed. The same settings always give the same ones. */
function tradesOn(world: World, bot: BotRecord, { day, every }: Plan): Position[] {
  const positions: Position[] = []
  let open: Position[] = []
  let booked = 0
  const step = Math.max(1, Math.round(every / FRAMES_PER_SECOND)) * SECOND
  const last = sessionEnd(day) - 600 * SECOND
  for (let at = sessionStart(day) + step; at < last || open.length; at += step) {
    const closed = open.filter(({ dueAt }) => dueAt <= at)
    if (closed.length) open = open.filter(({ dueAt }) => dueAt > at)
    booked += totalPnl(world, closed, at)
    const reached = targetReached(bot, booked, totalPnl(world, open, at))
    if (reached) {
      return positions.map((position) =>
        outlastsSafeMode(world, position, at, reached) ? position : closedBy(position, at),
      )
    }
    const isChance = at < last && chance(world.seed, bot.id, at / SECOND) < 0.06
    if (open.length >= Number(bot.allowedOpenPosition) || !isChance) continue
    const planned = planPosition(world, bot, at, open)
    if (!planned) continue
    const position = playOut(world, planned)
    positions.push(position)
    open.push(position)
  }
  return positions
}

/** A position that is closed at this moment, unless it was closed before. */
const closedBy = (position: Position, at: number): Position => ({ ...position, closedAt: figuresAt(position, at) })

const STATES = {
  queued: { status: 0, status_label: 'Queued', can_stop: true },
  running: { status: 1, status_label: 'Running', can_stop: true },
  stopping: { status: 1, status_label: 'Stopping', can_stop: false },
  completed: { status: 2, status_label: 'Completed', can_stop: false },
  stopped: { status: 4, status_label: 'Stopped', can_stop: false },
}

function stateOf({ stoppedAt }: Backtest, share: number, now: number): keyof typeof STATES {
  if (stoppedAt !== null) return now - stoppedAt < STOP_TIME ? 'stopping' : 'stopped'
  if (share <= 0) return 'queued'
  return share < 1 ? 'running' : 'completed'
}

/** The record of a replay, with its progress and the trades so far. */
export function toRun(world: World, backtest: Backtest): Required<BacktestRun> {
  const { id, day, bots, startedAt, stoppedAt, positions } = backtest
  const now = world.now()
  const replayed = (stoppedAt ?? now) - startedAt - QUEUE_TIME
  const share = Math.min(1, Math.max(0, replayed / REPLAY_TIME))
  const total = framesOf(world, day)
  const time = sessionStart(day) + Math.floor(((sessionEnd(day) - sessionStart(day)) * share) / SECOND) * SECOND
  const trades = positions
    .filter(({ openedAt }) => openedAt <= time)
    .map((position) => toBacktestTrade(world, position, time))
  return {
    id,
    market_date: dayText(day),
    bot_ids: bots.map((bot) => bot.id),
    bots: bots.map((bot) => ({ id: bot.id, name: bot.name })),
    ...STATES[stateOf(backtest, share, now)],
    progress: { percent: Math.floor(share * 100), current: Math.floor(total * share), total },
    result: share > 0 ? resultOf(trades) : null,
    duration_seconds: share > 0 ? Math.min(replayed, REPLAY_TIME) / SECOND : null,
    errors: [],
    trades,
  }
}

function toBacktestTrade(world: World, position: Position, time: number): BacktestTrade {
  const { id, contract, isSell, lots, openPrice, openedAt, closedAt } = position
  const is_closed = closedAt !== null && closedAt <= time
  return {
    id,
    name: contractName(contract),
    side: isSell ? 'SELL' : 'BUY',
    unit: lots,
    invest: investedIn(position),
    open_ltp: openPrice,
    close_ltp: is_closed ? priceAt(position, world.prices, time) : null,
    is_closed,
    pnl: is_closed ? pnlAt(position, world.prices, time) : null,
    holding_minutes: Math.round((figuresAt(position, time) - openedAt) / 60_000),
    opened_at: timeText(openedAt),
    closed_at: is_closed ? timeText(closedAt) : null,
  }
}

function resultOf(trades: BacktestTrade[]) {
  const results = trades.filter(({ is_closed }) => is_closed).map(({ pnl }) => Number(pnl))
  const wins = results.filter((pnl) => pnl > 0).length
  const sum = (amounts: number[]) => money(amounts.reduce((total, amount) => total + amount, 0))
  return {
    trades: trades.length,
    closed: results.length,
    open: trades.length - results.length,
    wins,
    losses: results.filter((pnl) => pnl < 0).length,
    win_rate: percentOf(wins, results.length),
    booked_pnl: sum(results),
    invested: sum(trades.map(({ invest }) => Number(invest))),
  }
}
