import { bucketOf, isOpen } from './figures'
import { pnlAt, type Position } from './positions'
import type { World } from './world'

/** Ranges of results, each with its lowest amount in rupees. */
const RANGES: readonly (readonly [from: number, label: string])[] = [
  [-Infinity, 'Below -₹5K'],
  [-5_000, '-₹5K to -₹2K'],
  [-2_000, '-₹2K to -₹500'],
  [-500, '-₹500 to 0'],
  [0, '0 to ₹500'],
  [500, '₹500 to ₹2K'],
  [2_000, '₹2K to ₹5K'],
  [5_000, '₹5K and above'],
]

function splitOf(positions: Position[]) {
  const closed = positions.filter((position) => !isOpen(position))
  const calls = closed.filter(({ contract }) => contract.type === 'CE')
  const puts = closed.filter(({ contract }) => contract.type === 'PE')
  const bought = closed.filter(({ isSell }) => !isSell)
  const sold = closed.filter(({ isSell }) => isSell)
  return {
    closed,
    types: [
      { name: 'CE', trades: calls },
      { name: 'PE', trades: puts },
    ],
    sides: [
      { name: 'Buy', trades: bought },
      { name: 'Sell', trades: sold },
    ],
    summary: {
      total_trades: closed.length,
      ce_trades: calls.length,
      pe_trades: puts.length,
      buy_trades: bought.length,
      sell_trades: sold.length,
    },
  }
}

const countOf = ({ name, trades }: { name: string; trades: Position[] }) => ({ name, value: trades.length })

/** How closed trades split between option types, sides and results. */
export function tradeAnalysis(world: World, positions: Position[]) {
  const { closed, types, sides, summary } = splitOf(positions)
  const results = closed.map((position) => pnlAt(position, world.prices, world.time()))
  return {
    summary,
    chartData: {
      cePeDistribution: closed.length ? types.map(countOf) : [],
      buySellPnl: sides
        .filter(({ trades }) => trades.length)
        .map(({ name, trades }) => ({ name, pnl: bucketOf(world, trades).totalPnL })),
      pnlDistribution: closed.length
        ? RANGES.map(([from, range], place) => {
            const to = RANGES[place + 1]?.[0] ?? Infinity
            return { range, count: results.filter((pnl) => pnl >= from && pnl < to).length }
          })
        : [],
    },
  }
}

/** Like `tradeAnalysis`, in the form that the staff get. */
export function staffTradeAnalysis(world: World, positions: Position[]) {
  const { closed, types, sides, summary } = splitOf(positions)
  const { positiveTradeCount: wins, negativeTradeCount: losses } = bucketOf(world, closed)
  const results = [
    { name: 'Profit', value: wins },
    { name: 'Loss', value: losses },
    { name: 'Breakeven', value: closed.length - wins - losses },
  ]
  return {
    summary,
    chartData: closed.length
      ? { derivativeType: types.map(countOf), tradeType: sides.map(countOf), pnlDistribution: results }
      : {},
  }
}
