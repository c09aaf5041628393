import type { MarketScripts, SuggestedScript } from '@/types/liveTrading'
import type { BotRecord } from './bots'
import { contractName, type Contract } from './contracts'
import { isOpen, percentOf } from './figures'
import type { Index } from './indices'
import { investedIn, type Position } from './positions'
import { money } from './random'
import { contractNear, LOOKS_BACK } from './suggestedScripts'
import { lastClose } from './tradePlans'
import { holdPosition } from './trading'
import type { World } from './world'

/** Which strikes are suggested, counted from the one at the money outwards. */
const STEPS = [-1, 0, 1, 2]

export const openByHand = (world: World, bot: BotRecord): Position[] =>
  world.positionsOf(bot.userId).filter((position) => position.bot === bot && position.isManual && isOpen(position))

export function suggestionsFor(world: World, index: Index): MarketScripts {
  const group = (type: 'CE' | 'PE') => {
    const scripts = STEPS.map((step) => suggestion(world, contractNear(world, index, type, step)))
    return { count: scripts.length, scripts }
  }
  return { ce: group('CE'), pe: group('PE') }
}

/** A contract with the price of one lot, and the result of a lot bought a quarter of an hour ago. */
function suggestion(world: World, contract: Contract): SuggestedScript {
  const time = world.time()
  const { lotSize } = contract.index
  const price = world.prices.contract(contract, time)
  const before = world.prices.contract(contract, time - LOOKS_BACK)
  return {
    id: contract.id,
    name: contractName(contract),
    script: String(contract.id),
    strikePrice: contract.strike,
    cost: money(price * lotSize),
    pnl: money((price - before) * lotSize),
    pnlInPercentage: percentOf(price - before, before),
    type: contract.type,
    lotSize,
  }
}

type Order = Pick<Position, 'bot' | 'contract' | 'isSell' | 'isLive' | 'lots'>

/** The reason to refuse an order; undefined accepts it. */
export function problemWith(world: World, { bot, contract, lots }: Order): string | undefined {
  const cost = world.prices.contract(contract, world.time()) * contract.index.lotSize * lots
  const invested = openByHand(world, bot).reduce((sum, position) => sum + investedIn(position), 0)
  if (cost > Number(bot.maxBudgetPerScript)) return 'This trade costs more than the script budget.'
  if (invested + cost > Number(bot.maxBudgetForBotAction)) return 'This trade goes beyond the total budget.'
  return undefined
}

export function openManually(world: World, order: Order): Position {
  const openedAt = world.time()
  return holdPosition(world, {
    ...order,
    isManual: true,
    openPrice: world.prices.contract(order.contract, openedAt),
    openedAt,
    dueAt: lastClose(openedAt),
    closedAt: null,
    closedWithSafeMode: false,
    closedAtLimit: null,
    range: null,
  })
}
