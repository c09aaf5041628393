import type { PlaygroundBot, PlaygroundTrade, TradeAnswer } from '@/types/playground'
import type { BotRecord } from './bots'
import { contractName, type Contract } from './contracts'
import { isOpen } from './figures'
import { indexOf } from './indices'
import { openManually, problemWith } from './manualTrading'
import { investedIn, pnlAt, type Position } from './positions'
import { money } from './random'
import { traderManagerOf } from './traderManagers'
import { trendAt } from './seenByBot'
import type { World } from './world'

export function toPlaygroundBot(world: World, bot: BotRecord): PlaygroundBot {
  const manager = traderManagerOf(world, bot)
  const invested = world
    .positionsOfBot(bot)
    .filter(isOpen)
    .reduce((sum, position) => sum + investedIn(position), 0)
  const budget = Number(bot.maxBudgetForBotAction)
  return {
    id: bot.id,
    name: bot.name,
    isLive: bot.isLive,
    isSafeMode: bot.isInSafeMode,
    availableBudget: Math.max(0, money(budget - invested)),
    maxBudget: budget,
    botType: indexOf(bot.botTypeKey).name,
    traderManagerId: manager?.id ?? null,
    traderManagerName: manager?.name ?? null,
    userName: world.person(bot.userId)?.name ?? null,
  }
}

export function toPlaygroundTrade(world: World, position: Position): PlaygroundTrade {
  const pnl = pnlAt(position, world.prices, world.time())
  const isClosed = !isOpen(position)
  return {
    id: position.id,
    is_trade_closed: isClosed,
    derivative_name: contractName(position.contract),
    open_ltp: position.openPrice,
    close_ltp: isClosed ? world.prices.contract(position.contract, position.closedAt ?? 0) : null,
    total_pnl: pnl,
    has_profit: pnl > 0,
    created_at: new Date(position.openedAt).toISOString(),
  }
}

/** The trades that were opened in the playground, latest first. */
export const testTrades = (world: World, botId: number | null) =>
  [...world.playgrounds.trades]
    .flatMap((id) => world.positions.get(id) ?? [])
    .filter(({ bot }) => botId === null || bot.id === botId)
    .reverse()

type Order = Pick<Position, 'bot' | 'contract' | 'isSell' | 'lots'>

/** All reasons for which a bot refuses to open a trade. */
function rejections(world: World, order: Order): string[] {
  const { status, isInSafeMode } = order.bot
  return [
    status ? '' : 'The bot is not active.',
    isInSafeMode ? 'The bot is in safe mode.' : '',
    problemWith(world, { ...order, isLive: false }) ?? '',
  ].filter(Boolean)
}

export function openTestTrade(world: World, order: Order): TradeAnswer {
  const [error] = rejections(world, order)
  if (error) return { success: false, error }
  const position = openManually(world, { ...order, isLive: false })
  world.playgrounds.trades.add(position.id)
  return { success: true, trade: { ...toPlaygroundTrade(world, position) } }
}

/** The answer of the bot's trader manager about a possible trade. Nothing is traded. */
export function testConditions(world: World, bot: BotRecord, contract: Contract): TradeAnswer {
  const time = world.time()
  const { up, down } = trendAt((at) => world.prices.contract(contract, at), time)
  const isRising = up > down
  const reasons = rejections(world, { bot, contract, isSell: false, lots: 1 })
  return {
    success: true,
    hub_check: {
      can_open_trade: isRising && !reasons.length,
      conditions: { isRising, hasBudget: !reasons.length, upTrendCount: up, downTrendCount: down },
      reject_reasons: isRising ? reasons : [...reasons, 'The price is not rising.'],
      close_checks: world
        .positionsOfBot(bot)
        .filter(isOpen)
        .map((position) => ({ trade_id: position.id, can_close_trade: pnlAt(position, world.prices, time) > 0 })),
    },
  }
}
