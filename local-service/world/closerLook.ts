import { createBrokerAccount, SESSION } from './brokerAccounts'
import { NEW_BOT, type BotRecord } from './bots'
import { dayNumber, previousTradingDay, sessionStart, tradingDaysUpTo } from './calendar'
import { allotOrderManager } from './orderManagers'
import type { Person } from './people'
import { FLAT_FEE, priceAt, type Position } from './positions'
import { between, chance, money, turn } from './random'
import { planPosition } from './trading'
import { isMadeUp, toUserRow, type Figures } from './userRecord'
import type { World } from './world'

const MINUTE = 60_000
const DAYS = 60
/** The onboarding begins with a broker account. Who is half way through has signed in there as well. */
const HALF_WAY = 50

/**
 * Of the many only figures are known. Who gets a closer look has bots and trades from then on, which add up to just
 * these figures.
 */
export function lookCloser(world: World, person: Person): void {
  if (!isMadeUp(world, person)) return
  const { figures, progress } = toUserRow(world, person)
  world.known.add(person.id)
  if (progress > 0) addAccount(world, person, progress >= HALF_WAY)
  const bots = Array.from({ length: figures.bots.total }, (_, place) => addBot(world, person, figures, place))
  if (bots.length) addTrades(world, person, figures, bots)
}

function addAccount(world: World, { id: userId, name }: Person, hasSession: boolean): void {
  world.brokerAccounts.push(
    createBrokerAccount({
      ...{ id: world.nextId(), userId, name: `${name.split(' ')[0]}'s account`, providerId: `OB${userId}` },
      sessionUntil: hasSession ? world.now() + SESSION : 0,
    }),
  )
  allotOrderManager(world, userId)
}

function addBot(world: World, { id: userId }: Person, { bots }: Figures, place: number): BotRecord {
  const bot: BotRecord = {
    ...NEW_BOT,
    ...{ id: world.nextId(), userId, name: `Index Runner ${place + 1}` },
    ...{ status: place < bots.active, isLive: place < bots.live },
    demate_accounts_model_id: world.brokerAccountsOf(userId)[0]?.id ?? null,
  }
  world.bots.push(bot)
  return bot
}

function addTrades(world: World, person: Person, { trades }: Figures, bots: BotRecord[]): void {
  const now = world.time()
  const today = dayNumber(now)
  const joined = dayNumber(Date.parse(person.created_at ?? ''))
  const yesterday = previousTradingDay(today)
  const before = tradingDaysUpTo(yesterday, DAYS).filter((day) => day >= joined || day === yesterday)
  const positions = Array.from({ length: trades.total }, (_, place) => {
    const isOfToday = place < trades.today
    const day = isOfToday ? today : turn(place, before)
    const begin = sessionStart(day)
    const share = chance(world.seed, person.id, place)
    const openedAt = Math.round((begin + share * (isOfToday ? now - begin : 320 * MINUTE)) / 1000) * 1000
    return {
      openedAt,
      closedAt: Math.min(openedAt + Math.round(between(share, 2, 50)) * MINUTE, isOfToday ? now : Infinity),
    }
  })
    .sort((one, other) => one.openedAt - other.openedAt)
    .map(({ openedAt, closedAt }, place): Position => ({
      ...planPosition(world, turn(place, bots), openedAt, world.nextId()),
      ...{ dueAt: closedAt, closedAt },
    }))
  settle(world, positions, trades)
  for (const position of positions) world.positions.set(position.id, position)
}

/** Chooses the prices at which they were opened so that the results are those wanted. */
function settle(world: World, positions: Position[], { profit, loss, pnl }: Figures['trades']): void {
  const lost = Math.max(0, -pnl) + (profit ? loss * 150 : 0)
  const results = [
    ...shares(world.seed, profit, pnl + lost),
    ...shares(world.seed, loss, lost).map((amount) => -amount),
  ]
  const value = (position: Position) => priceAt(position, world.prices, world.time()) * quantity(position)
  const quantity = ({ contract, lots }: Position) => contract.index.lotSize * lots
  // Only what is worth enough at its end can have won so much.
  const byValue = [...positions].sort((one, other) => value(other) - value(one))
  byValue.forEach((position, place) => {
    position.openPrice = (value(position) - FLAT_FEE - (results[place] ?? 0)) / quantity(position)
  })
}

/** Divides an amount into parts of different sizes. */
function shares(seed: number, count: number, whole: number): number[] {
  const weights = Array.from({ length: count }, (_, place) => 0.3 + chance(seed, count, place))
  const sum = weights.reduce((total, weight) => total + weight, 0)
  const parts = weights.map((weight) => money((whole * weight) / sum))
  const rest = whole - parts.reduce((total, part) => total + part, 0)
  return parts.map((part, place) => (place ? part : money(part + rest)))
}
