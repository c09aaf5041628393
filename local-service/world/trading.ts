import { tellTargetReached } from './botNotices'
import type { BotRecord } from './bots'
import { dayNumber, sessionEnd, sessionStart } from './calendar'
import { isOfCrowd } from './crowd'
import { notify } from './notices'
import { isOn } from './featureFlags'
import { isOpen } from './figures'
import { isDone } from './operations/supervisor'
import type { Position } from './positions'
import { chance } from './random'
import { lastClose, limitReached, outlastsSafeMode, planPosition, targetReached, totalPnl } from './tradePlans'
import { toTrade } from './tradeRecord'
import type { World } from './world'

const MINUTE = 60_000
/**
 * The chance that a bot opens a position in one step: its only one, so that nobody waits long for a first trade, or one
 * beside others. Bots of the crowd trade once in some days.
 */
const SOON = 0.1
const OFTEN = 0.01
const SELDOM = 0.0001

const openOf = (world: World, bot: BotRecord) =>
  [...world.positions.values()].filter((position) => position.bot === bot && position.closedAt === null)

/**
 * One step of all bots: positions that are due or have reached a limit are closed, and bots with room open new ones now
 * and then. Neither happens while the programs that do it are stopped, but at the end of the day the broker closes all
 * that is left.
 */
export function runBots(world: World, at: number): void {
  const isFed = isDone(world, 'feed')
  const closes = isFed && isDone(world, 'close')
  const held = new Map<BotRecord, Position[]>()
  for (const position of world.positions.values()) {
    if (position.closedAt !== null) continue
    if (closes) keepLimits(world, position, at)
    if (position.dueAt <= at && (closes || at >= lastClose(at))) closePosition(world, position, at)
    else held.set(position.bot, [...(held.get(position.bot) ?? []), position])
  }
  if (closes) {
    for (const bot of held.keys()) {
      // Losses count while trades are open. Profits count once a trade is closed, which looks at the targets itself.
      if (Number(bot.safeModeTargetLoss) > 0) keepTargets(world, bot, at)
    }
  }
  if (at >= sessionEnd(dayNumber(at)) - 10 * MINUTE || !isFed || !isDone(world, 'open')) return
  if (!isOn(world.featureFlags, 'allow_trading')) return
  for (const bot of world.bots) {
    const open = held.get(bot) ?? []
    const hasRoom = open.length < Number(bot.allowedOpenPosition)
    if (bot.status && bot.hasPauseNewLotAdd && hasRoom && chance(world.seed, bot.id, at / 1000) < eagerness(bot, open))
      openPosition(world, bot, at, open)
  }
}

function eagerness({ userId }: BotRecord, open: readonly Position[]): number {
  if (isOfCrowd(userId)) return SELDOM
  return open.length ? OFTEN : SOON
}

/** Makes a position due at once if it has reached a limit of its bot. */
function keepLimits(world: World, position: Position, at: number): void {
  const limit = limitReached(world, position, at)
  if (limit) Object.assign(position, { dueAt: at, closedAtLimit: limit })
}

/** Lets a bot open a position beside the `open` ones that it holds, if it can pay for any. */
export function openPosition(world: World, bot: BotRecord, at: number, open: readonly Position[]): void {
  const position = planPosition(world, bot, at, open)
  if (position) holdPosition(world, position)
}

/** Adds a position to the world, and gives it its number. */
export function holdPosition(world: World, terms: Omit<Position, 'id'>): Position {
  const position = { ...terms, id: world.nextId() }
  world.positions.set(position.id, position)
  world.tell(`private-trades.open.${position.bot.userId}`, 'trade.opened', () => ({ trade: toTrade(world, position) }))
  return position
}

export function closePosition(world: World, position: Position, at: number, withSafeMode = false): void {
  if (position.closedAt !== null) return
  position.closedAt = at
  position.closedWithSafeMode = withSafeMode
  world.tell(`private-trades.open.${position.bot.userId}`, 'trade.closed', () => ({ trade: toTrade(world, position) }))
  if (!withSafeMode) keepTargets(world, position.bot, at)
}

/** Removes a position. Listeners first see it closed. */
export function removePosition(world: World, position: Position): void {
  closePosition(world, position, world.time(), true)
  world.positions.delete(position.id)
}

/**
 * Puts a bot into safe mode once it has reached its profit target or its loss limit. It then opens nothing more that
 * day, unless somebody lets it trade on: its targets count anew from then.
 */
function keepTargets(world: World, bot: BotRecord, at: number): void {
  if (!bot.hasPauseNewLotAdd) return
  const begin = Math.max(sessionStart(dayNumber(at)), world.resumedAt.get(bot) ?? 0)
  const trades = world.positionsOfBot(bot).filter(({ openedAt }) => openedAt >= begin)
  const open = trades.filter(isOpen)
  const booked = trades.filter((trade) => !isOpen(trade))
  const reached = targetReached(bot, totalPnl(world, booked, at), totalPnl(world, open, at))
  if (reached) enterSafeMode(world, bot, at, reached)
}

export function enterSafeMode(world: World, bot: BotRecord, at: number, why: string): void {
  bot.isInSafeMode = true
  bot.hasPauseNewLotAdd = false
  bot.safeModeActivatedAt = new Date(at).toISOString()
  bot.safeModeConversionType = why
  for (const position of openOf(world, bot)) {
    if (!outlastsSafeMode(world, position, at, why)) closePosition(world, position, at, true)
  }
  // Safe mode that was switched on by hand is no news for the owner.
  if (why === 'safeMode') tellTargetReached(world, bot, at)
  if (why !== 'safeModeLoss') return
  notify(world, bot.userId, {
    title: `${bot.name} is in safe mode`,
    message: 'Its loss limit was hit.',
    channel_type: 'bot',
    channel_name: 'Bots',
  })
}

export function leaveSafeMode(world: World, bot: BotRecord, at = world.time()): void {
  world.resumedAt.set(bot, at)
  bot.isInSafeMode = false
  bot.hasPauseNewLotAdd = true
  bot.safeModeActivatedAt = null
  bot.safeModeConversionType = null
}
