import type { StorageUsage, UserTradeReport } from '@/types/userView'
import { bucketOf, sumOf } from './figures'
import { FLAT_FEE, pnlAt, type Position } from './positions'
import { money } from './random'
import type { World } from './world'

/** Totals of some of a user's trades. */
export function reportOf(world: World, positions: Position[]): UserTradeReport {
  const time = world.time()
  const results = positions.map((position) => pnlAt(position, world.prices, time))
  const { totalTrades, positiveTradeCount, negativeTradeCount, totalPnL, win_rate } = bucketOf(world, positions, time)
  return {
    totalTrades,
    profitTrades: positiveTradeCount,
    lossTrades: negativeTradeCount,
    totalProfit: sumOf(results.filter((pnl) => pnl > 0)),
    totalLoss: -sumOf(results.filter((pnl) => pnl < 0)),
    totalPnl: totalPnL,
    winRate: win_rate,
    averagePnlPerTrade: totalTrades ? money(totalPnL / totalTrades) : 0,
    totalBrokerage: totalTrades * FLAT_FEE,
  }
}

/** Bytes that a row of each table takes. */
const ROW_SIZES = { bots: 2_048, trades: 1_536, demate_accounts: 1_024, notifications: 768, support_conversations: 512 }

const sizeText = (bytes: number) =>
  bytes < 1_048_576 ? `${(bytes / 1_024).toFixed(1)} KB` : `${(bytes / 1_048_576).toFixed(2)} MB`

export function storageOf(world: World, userId: number): StorageUsage {
  const ownRows = (rows: readonly { userId: number }[]) => rows.filter((row) => row.userId === userId).length
  const counts = {
    bots: ownRows(world.bots),
    trades: world.positionsOf(userId).length,
    demate_accounts: ownRows(world.brokerAccounts),
    notifications: ownRows(world.notifications),
    support_conversations: ownRows(world.conversations),
  } satisfies Record<keyof typeof ROW_SIZES, number>
  const tables = Object.entries(ROW_SIZES).map(([table, size]) => {
    const rows = counts[table as keyof typeof ROW_SIZES]
    return { table, rows, bytes: rows * size }
  })
  const total = tables.reduce((sum, { bytes }) => sum + bytes, 0)
  return {
    totalSizeFormatted: sizeText(total),
    totalRows: tables.reduce((sum, { rows }) => sum + rows, 0),
    tables: tables.map(({ table, rows, bytes }) => ({ table, rows, sizeFormatted: sizeText(bytes) })),
  }
}
