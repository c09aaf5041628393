import type { BotSuggestedScript, SuggestedScripts } from '@/types/bot'
import type { BotRecord } from './bots'
import { contractName, createContract, expiryFor, type Contract } from './contracts'
import { percentOf } from './figures'
import { indexOf, type Index } from './indices'
import { money } from './random'
import type { World } from './world'

export const LOOKS_BACK = 15 * 60_000
/** Which strikes are suggested, counted from the one at the money outwards. */
const STRIKES = [0, 1, 2]

/**
 * The contracts near the money of each of the bot's markets, with the result that each would have had in the last
 * minutes.
 */
export function suggestedScripts(world: World, bot: BotRecord): SuggestedScripts {
  const watched = (type: Contract['type']) => {
    const scripts = bot.enableMarkets.split(',').flatMap((key) => {
      const index = indexOf(key)
      return STRIKES.map((steps) => suggestion(world, bot, contractNear(world, index, type, steps)))
    })
    return { count: scripts.length, scripts }
  }
  return { ce: watched('CE'), pe: watched('PE') }
}

/** The contract that is `steps` strikes out of the money. */
export function contractNear(world: World, index: Index, type: Contract['type'], steps: number): Contract {
  const time = world.time()
  const middle = Math.round(world.prices.index(index, time) / index.strikeStep)
  const strike = (middle + (type === 'CE' ? steps : -steps)) * index.strikeStep
  return createContract(index, strike, type, expiryFor(index, time))
}

function suggestion(world: World, bot: BotRecord, contract: Contract): BotSuggestedScript {
  const time = world.time()
  const { lotSize } = contract.index
  const rate = world.prices.contract(contract, time)
  const before = world.prices.contract(contract, time - LOOKS_BACK)
  const affordable = Math.floor(Number(bot.maxBudgetPerScript) / (rate * lotSize))
  const suggestedCount = Math.min(Number(bot.allowedLot), affordable)
  return {
    id: contract.id,
    script: contractName(contract),
    lotSize,
    currentRate: rate,
    pnl: money((rate - before) * lotSize),
    pnlInPercentage: percentOf(rate - before, before),
    upTrend: rate > before,
    downTrend: rate < before,
    fluctuationPercentage: percentOf(rate - before, before),
    suggestedCount,
  }
}
