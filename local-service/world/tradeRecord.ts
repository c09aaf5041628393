import type { Trade, TradeOrder } from '@/types/trade'
import { contractName } from './contracts'
import { dateText, dayNumber, isoText, timeText } from './calendar'
import { figuresAt, investedIn, pnlAtPrice, priceAt, rangeOf, type Position } from './positions'
import { pointsOf, TIME_RANGES } from './quotes'
import { money } from './random'
import { logsOf } from './tradeLogs'
import type { World } from './world'

const percent = (part: number, whole: number) => (whole ? money((part / whole) * 100) : 0)

/** The record of a trade for lists and channels. */
export function toTrade(world: World, position: Position): Trade {
  const { bot, contract, isSell, closedAt, openedAt } = position
  const time = world.time()
  const price = priceAt(position, world.prices, time)
  const pnl = pnlAtPrice(position, price)
  const invested = investedIn(position)
  const range = rangeOf(position, world.prices, time)
  const highest = { price: range.high, at: range.highAt }
  const lowest = { price: range.low, at: range.lowAt }
  const best = isSell ? lowest : highest
  const worst = isSell ? highest : lowest
  const maxProfit = pnlAtPrice(position, best.price)
  const minProfit = pnlAtPrice(position, worst.price)
  return {
    id: position.id,
    botId: bot.id,
    botName: bot.name,
    botTypeName: contract.index.name,
    userId: bot.userId,
    userName: world.person(bot.userId)?.name,
    derivativeId: contract.id,
    derivativeName: contractName(contract),
    derivativeIsExpired: contract.expiryDay < dayNumber(time),
    baseDerivativeName: contract.index.label,
    isSell,
    isLive: position.isLive,
    openLtp: position.openPrice,
    closeLtp: closedAt === null ? null : price,
    currentLtp: price,
    lotSize: contract.index.lotSize,
    unit: position.lots,
    totalInvest: invested,
    costAtOpenLtp: invested,
    totalPNL: pnl,
    totalReturn: money(invested + pnl),
    hasProfit: pnl > 0,
    isOrderClosed: closedAt !== null,
    closedWithSafeMode: position.closedWithSafeMode,
    openAt: isoText(openedAt),
    openAtDate: dateText(openedAt),
    openAtTime: timeText(openedAt),
    closedAt: closedAt === null ? null : isoText(closedAt),
    closedAtDate: closedAt === null ? null : dateText(closedAt),
    closedAtTime: closedAt === null ? null : timeText(closedAt),
    // Not rounded: screens show the seconds, too.
    holdingInMinutes: ((closedAt ?? time) - openedAt) / 60_000,
    maxProfit,
    maxProfitPercentage: percent(maxProfit, invested),
    maxProfitAt: timeText(best.at),
    minProfit,
    minProfitPercentage: percent(minProfit, invested),
    minProfitAt: timeText(worst.at),
    maxPrice: range.high,
    maxPriceAt: timeText(range.highAt),
    minPrice: range.low,
    minPriceAt: timeText(range.lowAt),
    logs: logsOf(world, position),
  }
}

/** The record of a closed trade for the feed, with its price over the last minute. */
export function toFeedTrade(world: World, position: Position): Trade {
  const end = position.closedAt ?? world.time()
  const last60Seconds = Array.from({ length: 13 }, (_, step) => {
    const at = end - 60_000 + step * 5_000
    const rate = priceAt(position, world.prices, at)
    return { time: timeText(at), pnl: pnlAtPrice(position, rate), rate }
  })
  return {
    ...toTrade(world, position),
    marketName: position.contract.index.name,
    isTradeValid: true,
    tradeHistory: { profitAndLossStatus: { last60Seconds } },
  }
}

/** The record of a trade for its own screen, with price series, broker orders and all that its bot saw. */
export function toTradeDetails(world: World, position: Position): Trade {
  const { contract, openedAt, closedAt } = position
  const end = Math.min(figuresAt(position, world.time()) + 5 * 60_000, world.time())
  const series = (priceAt: (time: number) => number) =>
    Object.fromEntries(TIME_RANGES.map((range) => [range, pointsOf(priceAt, end, range)]))
  const orders = [openedAt, closedAt].flatMap((at, place): TradeOrder[] => {
    if (at === null || !position.isLive) return []
    const written = `${dateText(at)} ${timeText(at)}`
    const id = position.id * 10 + place
    return [{ id, orderId: `LOCAL${id}`, status: 'completed', createdAt: written, updatedAt: written }]
  })
  return {
    ...toTrade(world, position),
    logs: logsOf(world, position, 'full'),
    orders,
    derivativeTimeLogs: series((time) => world.prices.contract(contract, time)),
    baseDerivativeTimeLogs: series((time) => world.prices.index(contract.index, time)),
  }
}
