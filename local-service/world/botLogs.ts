import type { BotProcessLog } from '@/types/botLogs'
import type { BotRecord } from './bots'
import { dayNumber, isoText, serverTimeText, sessionStart, tradingDaysUpTo } from './calendar'
import { indexOf } from './indices'
import { wasFed } from './operations/feed'
import { GRID, versionAt } from './marketVersions'
import { pnlAt, type Position } from './positions'
import { between, chance, money } from './random'
import { toTrade } from './tradeRecord'
import type { World } from './world'

/** One pass of the service over a bot. */
interface Pass {
  at: number
  seconds: number
  isRunning: boolean
  /** Names the market data on which the pass worked. */
  version: string
  events: PassEvent[]
}

interface PassEvent {
  type: string
  at: number
  script: string
  tradeId: number
}

export const DAYS_KEPT = 5
const SECOND = 1000
/** Milliseconds between two regular passes. Another pass follows each event of the bot's trades. */
const EVERY = 120 * SECOND

const ownOf = (world: World, bot: BotRecord) => world.positionsOf(bot.userId).filter((position) => position.bot === bot)

const daysKept = (world: World) => tradingDaysUpTo(dayNumber(world.time()), DAYS_KEPT)

/** The events of the bot's trades on the last days, by the time of the pass that noticed them. */
export function eventsOfBot(world: World, bot: BotRecord, isWanted: (position: Position) => boolean = () => true) {
  const since = sessionStart(daysKept(world)[0] ?? 0)
  return eventsOf(
    world,
    ownOf(world, bot).filter((position) => position.openedAt >= since && isWanted(position)),
  )
}

/** The passes over the bot on the last days, worked out from its trades; newest first. */
export function passesOf(world: World, bot: BotRecord): Pass[] {
  const events = eventsOfBot(world, bot)
  const moments = new Set(events.keys())
  if (bot.status)
    for (const day of daysKept(world)) {
      const start = sessionStart(day)
      for (let at = start; at <= Math.min(world.time(), start + 375 * 60 * SECOND); at += EVERY)
        if (wasFed(world, at)) moments.add(at)
    }
  return [...moments].sort((one, other) => other - one).map((at) => passAt(world, bot, at, events.get(at)))
}

/** The pass over the bot at this time, if there was one. */
export function passOn(world: World, bot: BotRecord, at: number): Pass | undefined {
  const wasOpen = ({ openedAt, closedAt }: Position) => openedAt < at + GRID && (closedAt ?? Infinity) >= at
  const events = eventsOfBot(world, bot, wasOpen).get(at)
  const isDue = bot.status && (at - sessionStart(dayNumber(at))) % EVERY === 0 && wasFed(world, at)
  return events || isDue ? passAt(world, bot, at, events) : undefined
}

function passAt(world: World, bot: BotRecord, at: number, events: PassEvent[] = []): Pass {
  const seconds = secondsFor(world, bot, at)
  return { at, seconds, isRunning: at + seconds * SECOND > world.time(), version: versionAt(at), events }
}

/** Seconds that a pass takes. Few are slow. */
function secondsFor(world: World, bot: BotRecord, at: number): number {
  const draw = chance(world.seed, bot.id, at / SECOND)
  return money(draw < 0.97 ? between(draw, 5, 42) : between(chance(at / SECOND, bot.id), 55, 110))
}

/** The events of the positions, by the time of the pass that noticed them. */
function eventsOf(world: World, positions: Position[]): Map<number, PassEvent[]> {
  const events = new Map<number, PassEvent[]>()
  for (const position of positions) {
    const { logs = [], derivativeName = '' } = toTrade(world, position)
    for (const { type = '', createdAt = '' } of logs) {
      const at = Date.parse(createdAt)
      const pass = Math.floor(at / GRID) * GRID
      const event = { type, at, script: derivativeName, tradeId: position.id }
      events.set(pass, [...(events.get(pass) ?? []), event])
    }
  }
  return events
}

export const toProcessLog = ({ at, seconds, isRunning, version, events }: Pass): BotProcessLog => ({
  id: at / SECOND,
  started_at: isoText(at),
  ended_at: isRunning ? null : isoText(at + seconds * SECOND),
  duration_seconds: isRunning ? null : seconds,
  market_version: version,
  trade_events_count: events.length,
  trade_events: events.map(({ type, at, script, tradeId }) => ({
    type,
    data: { script, trade_id: tradeId },
    timestamp: isoText(at),
  })),
})

/** The bot's passes as lines of its raw log, newest first. */
export function rawLines(world: World, bot: BotRecord): string[] {
  const own = ownOf(world, bot)
  const index = indexOf(bot.enableMarkets.split(',')[0])
  return passesOf(world, bot).flatMap(({ at, events, version }) => {
    const held = own.filter(({ openedAt, closedAt }) => openedAt <= at && (closedAt ?? Infinity) > at)
    const pnl = money(held.reduce((sum, position) => sum + pnlAt(position, world.prices, at), 0))
    const happened = events.map(
      (event) => `[${serverTimeText(event.at)}] ${event.type} trade #${event.tradeId} ${event.script}`,
    )
    const level = world.prices.index(index, at).toFixed(2)
    const state = `${index.label} ${level}, ${held.length} open, P&L ${pnl.toFixed(2)}`
    return [...happened.reverse(), `[${serverTimeText(at)}] PASS ${version}: ${state}`]
  })
}
