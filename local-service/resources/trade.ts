import type { Trade } from '@/types/trade'
import type { Call } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import { isOpen } from '../world/figures'
import { steeredBot, viewedBot } from '../world/botSettings'
import type { Position } from '../world/positions'
import { money } from '../world/random'
import { toFeedTrade, toTrade, toTradeDetails } from '../world/tradeRecord'
import { closePosition } from '../world/trading'
import { pageOfTrades, pnlNow, statsOf } from './tradeLists'
import type { Serves } from '../http/serves'

/**
 * Lists the user's own trades, or those of another user's bot that this user may see, such as one that trades for a
 * plan in which the user holds seats.
 */
function tradeList(call: Call) {
  const { world, user, args } = call
  const botId = args.number('botId')
  const isOthers = world.bots.some((bot) => bot.id === botId && bot.userId !== user.id)
  const positions = isOthers ? world.positionsOfBot(viewedBot(world, user, botId)) : world.positionsOf(user.id)
  const { found, data, meta } = pageOfTrades(call, positions, 2_000)
  return { data, meta: { ...meta, stats: statsOf(world, found) } }
}

function tradeFeeds(call: Call) {
  const closed = call.world.positionsOf(call.user.id).filter((position) => !isOpen(position))
  const { data, meta } = pageOfTrades(call, closed, 30, toFeedTrade)
  return { data, meta }
}

function tradeView(call: Call): { data: Trade } {
  return { data: toTradeDetails(call.world, findPosition(call, 'id', viewedBot)) }
}

/** Finds a position whose bot the user may steer, or whose bot passes another check. */
export function findPosition({ world, user, args }: Call, key: 'id' | 'tradeId', allowed = steeredBot): Position {
  const position = world.positions.get(args.number(key) ?? 0)
  if (!position) throw notFound('Trade')
  allowed(world, user, position.bot.id)
  return position
}

function closeSingleTrade(call: Call) {
  const { world } = call
  const position = findPosition(call, 'tradeId')
  if (!isOpen(position)) return { success: false, message: 'This trade is already closed.' }
  closePosition(world, position, world.time())
  return {
    success: true,
    message: 'Trade closed successfully',
    result: { closed_count: 1, total_pnl: pnlNow(position, world) },
  }
}

function getOpenTradesPreview({ world, user }: Call): { data: Trade[] } {
  const open = world.positionsOf(user.id).filter(isOpen)
  return { data: open.map((position) => ({ ...toTrade(world, position), currentPnl: pnlNow(position, world) })) }
}

/** Closes the named trades, or all open ones of a kind. Trades that are closed already are left out of the count. */
function bulkCloseTrades({ world, user, args }: Call) {
  const ids = args.list('tradeIds')?.map(Number)
  const kind = args.text('filterType')
  if (!ids?.length && !kind) throw new Refusal(422, { message: 'Either tradeIds or filterType must be provided' })
  const isMeant = (position: Position) => {
    if (ids) return ids.includes(position.id)
    return kind === 'all' || Math.sign(pnlNow(position, world)) === (kind === 'profit' ? 1 : -1)
  }
  const closing = world.positionsOf(user.id).filter((position) => isOpen(position) && isMeant(position))
  for (const position of closing) closePosition(world, position, world.time())
  const total_pnl = money(closing.reduce((sum, position) => sum + pnlNow(position, world), 0))
  if (!closing.length) return { success: false, message: 'No open trade was found to close.' }
  return {
    success: true,
    message: `Closed ${closing.length} trade(s)`,
    result: { closed_count: closing.length, total_pnl },
  }
}

export const trade: Serves<'trade'> = {
  tradeList: { flat: tradeList },
  tradeFeeds: { flat: tradeFeeds },
  tradeView: { nested: tradeView },
  closeSingleTrade: { nested: closeSingleTrade },
  bulkCloseTrades: { nested: bulkCloseTrades },
  getOpenTradesPreview: { flat: getOpenTradesPreview },
}
