import type { ManualTradeAnswer } from '@/types/liveTrading'
import type { MarketKey } from '@/types/market'
import type { Call } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import type { Serves } from '../http/serves'
import { noteChange } from '../world/botChanges'
import { findBot } from '../world/botSettings'
import type { BotRecord } from '../world/bots'
import { contractWith } from '../world/contracts'
import { isOpen } from '../world/figures'
import { INDICES, indexOf } from '../world/indices'
import { openByHand, openManually, problemWith, suggestionsFor } from '../world/manualTrading'
import { liveTerms } from '../world/people'
import { toTrade } from '../world/tradeRecord'
import { closePosition } from '../world/trading'

const MARKETS: MarketKey[] = ['nifty_50', 'bank_nifty', 'sensex']

function marketsIn({ args }: Call, key: string): MarketKey[] {
  const asked = args.list(key) ?? []
  return MARKETS.filter((market) => asked.includes(market))
}

function findManualBot({ world, user, args }: Call): BotRecord {
  const bot = findBot(world, user, args.number('bot_id'))
  if (!bot.manualTradeOn) throw new Refusal(422, { message: `Manual trading is off for ${bot.name}.` })
  return bot
}

function configurationOf({ world }: Call, bot: BotRecord) {
  return {
    data: {
      bot_id: bot.id,
      total_budget: Number(bot.maxBudgetForBotAction),
      script_budget: Number(bot.maxBudgetPerScript),
      enabled_markets: world.manualMarkets.get(bot.id) ?? MARKETS,
    },
  }
}

function getManualTradeBots({ world, user }: Call) {
  const bots = world.botsOf(user.id).filter(({ manualTradeOn }) => manualTradeOn)
  return { data: bots.map(({ id, name, botTypeKey }) => ({ id, name, botTypeName: indexOf(botTypeKey).name })) }
}

/** The budgets are settings of the bot itself, so they also show on its own screen. */
function saveConfiguration(call: Call) {
  const { world, user, args } = call
  const bot = findManualBot(call)
  const total = args.number('total_budget') ?? 0
  const script = args.number('script_budget') ?? 0
  if (total < 0 || script < 0) throw new Refusal(422, { message: 'A budget is at least 0.' })
  noteChange(world, user, bot, () => Object.assign(bot, { maxBudgetForBotAction: total, maxBudgetPerScript: script }))
  world.manualMarkets.set(bot.id, marketsIn(call, 'enabled_markets'))
  return configurationOf(call, bot)
}

function getSuggestedScripts(call: Call) {
  const asked = INDICES.filter(({ key }) => marketsIn(call, 'markets').includes(key))
  return { data: Object.fromEntries(asked.map((index) => [index.key, suggestionsFor(call.world, index)])) }
}

function openTrade(call: Call): ManualTradeAnswer {
  const { world, user, args } = call
  const bot = findManualBot(call)
  const contract = contractWith(args.number('script') ?? 0)
  const lots = args.number('unit') ?? 1
  if (!contract) return { error: 'This script is unknown.' }
  if (!Number.isInteger(lots) || lots < 1 || lots > 10) return { error: 'The quantity is 1 to 10.' }
  const isLive = args.flag('is_live_trade') ?? false
  if (isLive && !liveTerms(user, world.now()).isLiveAllowed)
    return { error: 'Your plan does not include live trading.' }

  const order = { bot, contract, lots, isLive, isSell: args.text('trade_type') === 'sell' }
  const error = problemWith(world, order)
  if (error) return { error }
  return { data: toTrade(world, openManually(world, order)), message: 'Trade opened successfully' }
}

function closeTrade({ world, user, args }: Call): ManualTradeAnswer {
  const position = world.positions.get(args.number('trade_id') ?? 0)
  if (position?.bot.userId !== user.id) throw notFound('Trade')
  if (!isOpen(position)) return { error: 'This trade is already closed.' }
  if (position.isLive && !args.flag('is_live_trade'))
    return { error: 'This is a live trade. It can only be closed in production mode.' }
  closePosition(world, position, world.time())
  return { data: toTrade(world, position), message: 'Trade closed successfully' }
}

export const liveTrading: Serves<'liveTrading'> = {
  getManualTradeBots: { flat: getManualTradeBots },
  getConfiguration: { nested: (call) => configurationOf(call, findManualBot(call)) },
  saveConfiguration: { nested: saveConfiguration },
  getSuggestedScripts: { nested: getSuggestedScripts },
  getOpenTrades: {
    nested: (call) => ({
      data: openByHand(call.world, findManualBot(call)).map((position) => toTrade(call.world, position)),
    }),
  },
  openTrade: { nested: openTrade },
  closeTrade: { nested: closeTrade },
}
