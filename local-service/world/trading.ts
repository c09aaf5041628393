import { tellTargetReached } from './botNotices'
import type { BotRecord } from './bots'
import { dayNumber, sessionEnd } from './calendar'
import { createContract, expiryFor } from './contracts'
import { isOfCrowd } from './crowd'
import { indexOf } from './indices'
import { notify } from './notices'
import { isOn } from './featureFlags'
import { isDone } from './operations/supervisor'
import { pnlAt, type Position } from './positions'
import { between, chance, pick } from './random'
import { toTrade } from './tradeRecord'
import type { World } from './world'

const MINUTE = 60_000
/** Milliseconds before the end of the session at which bots have closed everything. They hold nothing overnight. */
const LAST_MINUTES = 2 * MINUTE
/** The chance that a bot with room opens a position in one step. Bots of the crowd do so once in some days. */
const OFTEN = 0.04
const SELDOM = 0.0001

const openOf = (world: World, bot: BotRecord) =>
  [...world.positions.values()].filter((position) => position.bot === bot && position.closedAt === null)

/**
 * One step of all bots: due positions are closed, and bots with room open new ones now and then. Neither happens while
 * the programs that do it are stopped, but at the end of the day the broker closes all that is left.
 */
export function runBots(world: World, at: number): void {
  const isFed = isDone(world, 'feed')
  const closes = isFed && isDone(world, 'close')
  const held = new Map<BotRecord, number>()
  for (const position of world.positions.values()) {
    if (position.closedAt !== null) continue
    if (position.dueAt <= at && (closes || at >= lastClose(at))) closePosition(world, position, at)
    else held.set(position.bot, (held.get(position.bot) ?? 0) + 1)
  }
  if (at >= sessionEnd(dayNumber(at)) - 10 * MINUTE || !isFed || !isDone(world, 'open')) return
  if (!isOn(world.featureFlags, 'allow_trading')) return
  for (const bot of world.bots) {
    const hasRoom = (held.get(bot) ?? 0) < Number(bot.allowedOpenPosition)
    const eagerness = isOfCrowd(bot.userId) ? SELDOM : OFTEN
    if (bot.status && bot.hasPauseNewLotAdd && hasRoom && chance(world.seed, bot.id, at / 1000) < eagerness)
      openPosition(world, bot, at)
  }
}

export const openPosition = (world: World, bot: BotRecord, at: number): Position =>
  holdPosition(world, planPosition(world, bot, at, world.nextId()))

/** The latest moment at which a position opened at `at` is closed. */
export const lastClose = (at: number) => sessionEnd(dayNumber(at)) - LAST_MINUTES

/** The position that the bot would open at this moment. */
export function planPosition(world: World, bot: BotRecord, at: number, id: number): Position {
  const draw = (what: number) => chance(world.seed, id, what)
  const index = indexOf(pick(draw(1), bot.enableMarkets.split(',')))
  const spot = world.prices.index(index, at)
  const strike = (Math.round(spot / index.strikeStep) + Math.floor(between(draw(2), -3, 4))) * index.strikeStep
  const isSell = bot.isSellOn && (!bot.isBuyOn || draw(4) < 0.4)
  const dueAt = Math.min(Math.round(at / 1000 + between(draw(6), 3, 55) * 60) * 1000, lastClose(at))
  // Prices are known ahead, so a bot can be a little better than chance.
  const isRight = draw(3) < 0.53
  const willRise = world.prices.index(index, dueAt) > spot
  const expectsRise = isRight === willRise
  // Calls gain when the index rises and puts when it falls, and the seller of an option has the opposite result.
  const type = expectsRise !== isSell ? 'CE' : 'PE'
  const contract = createContract(index, strike, type, expiryFor(index, at))
  return {
    id,
    bot,
    contract,
    isSell,
    isLive: bot.isLive,
    isManual: false,
    lots: Math.max(1, Math.floor(between(draw(5), 1, Number(bot.allowedLot) + 1))),
    openPrice: world.prices.contract(contract, at),
    openedAt: at,
    dueAt,
    closedAt: null,
    closedWithSafeMode: false,
    range: null,
  }
}

export function holdPosition(world: World, position: Position): Position {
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
 * day.
 */
function keepTargets(world: World, bot: BotRecord, at: number): void {
  if (!bot.hasPauseNewLotAdd) return
  const booked = [...world.positions.values()]
    .filter(({ bot: owner, closedAt }) => owner === bot && closedAt !== null && dayNumber(closedAt) === dayNumber(at))
    .reduce((sum, position) => sum + pnlAt(position, world.prices, at), 0)
  const profit = Number(bot.safeModeTargetProfit)
  const loss = Number(bot.safeModeTargetLoss)
  if (profit > 0 && booked >= profit) enterSafeMode(world, bot, at, 'safeMode')
  else if (loss > 0 && booked <= -loss) enterSafeMode(world, bot, at, 'safeModeLoss')
}

export function enterSafeMode(world: World, bot: BotRecord, at: number, why: string): void {
  bot.isInSafeMode = true
  bot.hasPauseNewLotAdd = false
  bot.safeModeActivatedAt = new Date(at).toISOString()
  bot.safeModeConversionType = why
  for (const position of openOf(world, bot)) {
    const keep = why === 'safeMode' && bot.keepProfitTradesOnSafeMode && pnlAt(position, world.prices, at) > 0
    if (!keep) closePosition(world, position, at, true)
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

export function leaveSafeMode(bot: BotRecord): void {
  bot.isInSafeMode = false
  bot.hasPauseNewLotAdd = true
  bot.safeModeActivatedAt = null
  bot.safeModeConversionType = null
}
