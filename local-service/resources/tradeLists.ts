import type { TradeListStats } from '@/types/trade'
import type { Call } from '../http/context'
import { dayNumber } from '../world/calendar'
import { bucketOf, isOpen, resultOf } from '../world/figures'
import { isWithin } from '../world/periods'
import { figuresAt, pnlAt, type Position } from '../world/positions'
import { toTrade } from '../world/tradeRecord'
import type { World } from '../world/world'
import { pageOf, periodIn, selected, type ListRules } from './lists'

/** The least and the greatest holding time in minutes, by the filter's value. */
const HOLDING: Record<string, [number, number]> = {
  lt_5: [0, 5],
  '5_10': [5, 10],
  '10_15': [10, 15],
  '15_30': [15, 30],
  '30_60': [30, 60],
  gt_60: [60, Infinity],
}
/** The least and the greatest result in rupees, whether profit or loss, by the filter's value. */
const PNL: Record<string, [number, number]> = {
  '0_500': [0, 500],
  '500_1000': [500, 1_000],
  '1000_2000': [1_000, 2_000],
  '2000_plus': [2_000, Infinity],
}

const isIn = ([from, to]: [number, number] = [0, 0], amount: number) => amount >= from && amount < to
export const pnlNow = (position: Position, world: World) => pnlAt(position, world.prices, world.time())

const filtersIn = (world: World): ListRules<Position>['filters'] => ({
  tradeId: ({ id }, value) => String(id) === value,
  botId: ({ bot }, value) => String(bot.id) === value,
  derivativeId: ({ contract }, value) => String(contract.id) === value,
  userId: ({ bot }, value) => String(bot.userId) === value,
  derivativeType: ({ contract }, value) => contract.type === value,
  tradeType: ({ isSell }, value) => (isSell ? 'sell' : 'buy') === value,
  tradeStatus: (position, value) => (isOpen(position) ? 'open' : 'closed') === value,
  botTypeId: ({ contract }, value) => contract.index.key === value,
  enableMarket: ({ contract }, value) => contract.index.key === value,
  isLive: ({ isLive }, value) => String(isLive) === value,
  pnlFilter: (position, value) => resultOf(pnlNow(position, world)) === value,
  pnlRangeFilter: (position, value) => isIn(PNL[value], Math.abs(pnlNow(position, world))),
  holdingTimeFilter: (position, value) =>
    isIn(HOLDING[value], (figuresAt(position, world.time()) - position.openedAt) / 60_000),
  // The only data that can be missing here are bots that have been deleted since.
  dataQuality: ({ bot }, value) => value === 'has_minmax' || (value === 'missing_bot' && !world.bots.includes(bot)),
})

/** The positions that pass every filter of the request, newest first. */
function filtered({ world, args }: Call, positions: Position[]): Position[] {
  const period = periodIn(world, args)
  const within = positions.filter(({ openedAt }) => isWithin(period, dayNumber(openedAt)))
  return selected(within, args, { filters: filtersIn(world) }).sort(
    (one, other) => other.openedAt - one.openedAt || other.id - one.id,
  )
}

export function pageOfTrades(call: Call, positions: Position[], largest: number, record = toTrade) {
  const found = filtered(call, positions)
  const { data, meta } = pageOf(found, call.args, largest)
  return { found, data: data.map((position) => record(call.world, position)), meta }
}

export function statsOf(world: World, positions: Position[]): TradeListStats {
  const all = bucketOf(world, positions)
  const openCount = positions.filter(isOpen).length
  return {
    openCount,
    closedCount: positions.length - openCount,
    totalPnl: all.totalPnL,
    winRate: all.win_rate,
    totalTrades: positions.length,
  }
}
