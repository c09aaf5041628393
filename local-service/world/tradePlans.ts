import type { BotRecord } from './bots'
import { dayNumber, sessionEnd } from './calendar'
import { createContract, expiryFor, type Contract } from './contracts'
import { percentOf, sumOf } from './figures'
import { indexOf, type Index } from './indices'
import { investedIn, pnlAt, type Position } from './positions'
import { between, chance, pick } from './random'
import type { World } from './world'

const MINUTE = 60_000
/** Milliseconds before the end of the session at which bots have closed everything. They hold nothing overnight. */
const LAST_MINUTES = 2 * MINUTE
/** Milliseconds between two looks of a bot at the market and at its trades. */
export const STEP = 5_000
/** How many strikes away from the wanted one a bot looks for a contract that it can pay for. */
const MOST_STEPS = 30
/** Rupees. Bots open no smaller trade: the fee would take too large a share of it. */
const LEAST = 2_000

/** The latest moment at which a position opened at `at` is closed. */
export const lastClose = (at: number) => sessionEnd(dayNumber(at)) - LAST_MINUTES

/** Rupees that a bot may put into its next trade, beside the open ones. */
const budgetOf = (bot: BotRecord, open: readonly Position[]) =>
  Math.min(Number(bot.maxBudgetPerScript), Number(bot.maxBudgetForBotAction) - sumOf(open.map(investedIn)))

const strikeAtMoney = ({ prices }: World, index: Index, at: number) =>
  Math.round(prices.index(index, at) / index.strikeStep) * index.strikeStep

interface Wish {
  index: Index
  type: Contract['type']
  strike: number
  lots: number
}

/** The contract nearest to the wanted one that a budget allows, and how many lots of it. Null if there is none. */
function affordable({ prices }: World, { index, type, strike, lots }: Wish, budget: number, at: number) {
  for (let steps = 0; steps <= MOST_STEPS; steps++) {
    for (const way of [1, -1]) {
      const contract = createContract(index, strike + way * steps * index.strikeStep, type, expiryFor(index, at))
      const cost = prices.contract(contract, at) * index.lotSize
      const affordableLots = Math.min(lots, Math.floor(budget / cost))
      if (affordableLots * cost >= LEAST) return { contract, lots: affordableLots }
    }
  }
  return null
}

/** Whether a bot without open trades could pay for any in its markets. */
export function canAffordTrades(world: World, bot: BotRecord): boolean {
  const at = world.time()
  return bot.enableMarkets.split(',').some((key) => {
    const index = indexOf(key)
    const wish = { index, strike: strikeAtMoney(world, index, at), lots: Number(bot.allowedLot) }
    return (['CE', 'PE'] as const).some((type) => affordable(world, { ...wish, type }, budgetOf(bot, []), at))
  })
}

/**
 * The position that the bot would open at this moment, beside the `open` ones that it holds then. Null if it can't pay
 * for any.
 */
export function planPosition(world: World, bot: BotRecord, at: number, open: readonly Position[]): Position | null {
  const draw = (what: number) => chance(world.seed, bot.id, Number(bot.strategies_id), at / 1000, what)
  const index = indexOf(pick(draw(1), bot.enableMarkets.split(',')))
  const strike = strikeAtMoney(world, index, at) + Math.floor(between(draw(2), -3, 4)) * index.strikeStep
  const isSell = bot.isSellOn && (!bot.isBuyOn || draw(4) < 0.4)
  const dueAt = Math.min(Math.round(at / 1000 + between(draw(6), 3, 55) * 60) * 1000, lastClose(at))
  // Prices are known ahead, so a bot can be a little better than chance.
  const isRight = draw(3) < 0.58
  const willRise = world.prices.index(index, dueAt) > world.prices.index(index, at)
  const expectsRise = isRight === willRise
  // Calls gain when the index rises and puts when it falls, and the seller of an option has the opposite result.
  const type = expectsRise !== isSell ? 'CE' : 'PE'
  const lots = Math.max(1, Math.floor(between(draw(5), 1, Number(bot.allowedLot) + 1)))
  const order = affordable(world, { index, type, strike, lots }, budgetOf(bot, open), at)
  return (
    order && {
      ...order,
      // A position gets its number once it is held.
      id: 0,
      bot,
      isSell,
      isLive: bot.isLive,
      isManual: false,
      openPrice: world.prices.contract(order.contract, at),
      openedAt: at,
      dueAt,
      closedAt: null,
      closedWithSafeMode: false,
      closedAtLimit: null,
      range: null,
    }
  )
}

/** The limit at which a bot closes a position, once its result has reached one. It leaves those opened by hand alone. */
export function limitReached(world: World, position: Position, at: number): Position['closedAtLimit'] {
  const { bot, isManual } = position
  if (isManual) return null
  const result = percentOf(pnlAt(position, world.prices, at), investedIn(position))
  if (result <= -Number(bot.maxHedge)) return 'loss'
  return result >= Number(bot.minProfitPercentage) ? 'profit' : null
}

export const totalPnl = (world: World, trades: readonly Position[], at: number) =>
  sumOf(trades.map((trade) => pnlAt(trade, world.prices, at)))

/** Why a bot went into safe mode by itself: at its profit target, or at its loss limit. */
type ReachedTarget = 'safeMode' | 'safeModeLoss'

/**
 * The target that a bot has reached with the results of its closed and its open trades. Profits count once they are
 * booked, losses at once.
 */
export function targetReached(
  { safeModeTargetProfit, safeModeTargetLoss }: BotRecord,
  booked: number,
  unbooked: number,
): ReachedTarget | null {
  const profit = Number(safeModeTargetProfit)
  const loss = Number(safeModeTargetLoss)
  if (profit > 0 && booked >= profit) return 'safeMode'
  return loss > 0 && booked + unbooked <= -loss ? 'safeModeLoss' : null
}

/** Whether a bot that goes into safe mode leaves this trade open. */
export const outlastsSafeMode = (world: World, position: Position, at: number, why: string) =>
  why === 'safeMode' && position.bot.keepProfitTradesOnSafeMode && pnlAt(position, world.prices, at) > 0

/** Plays a planned position to its end, as its bot would have done: until it is due, or until it reaches a limit. */
export function playOut(world: World, position: Position): Position {
  for (let at = position.openedAt + STEP; at < position.dueAt; at += STEP) {
    const limit = limitReached(world, position, at)
    if (limit) return { ...position, dueAt: at, closedAt: at, closedAtLimit: limit }
  }
  return { ...position, closedAt: position.dueAt }
}

/**
 * The trades that a bot has opened at these moments of the past and closed again, in order of time. `beside` holds those
 * that take up a part of its budget all the while. Where the bot could pay for no trade, there is none.
 */
export function pastTrades(
  world: World,
  bot: BotRecord,
  openings: readonly number[],
  beside: readonly Position[] = [],
): Position[] {
  const trades: Position[] = []
  for (const at of openings.toSorted((one, other) => one - other)) {
    const open = trades.filter(({ dueAt }) => dueAt > at)
    const position = planPosition(world, bot, at, [...beside, ...open])
    if (position) trades.push(playOut(world, position))
  }
  return trades
}
