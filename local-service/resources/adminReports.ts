import type { AdminReportMethods } from '@/types/remote/admin/reports'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { purchasesOf } from '../world/billing/sales'
import { profitableDaysBots, spikesOf } from '../world/fleet'
import type { Position } from '../world/positions'
import {
  dailyReports,
  extremeDays,
  openStatus,
  runningPnl,
  tradeActivity,
  typeSplit,
  weeklyReports,
} from '../world/tradeReports'
import type { World } from '../world/world'
import { staffOnly } from './staffOnly'

const LONGEST = 365
const daysIn = ({ args }: Call<'days'>) => Math.min(LONGEST, Math.max(1, args.number('days') ?? 30))

/** Answers with a report on the trades of all users. */
const reportOf =
  <Report>(tell: (world: World, positions: Position[], days: number) => Report) =>
  (call: Call) => ({ data: tell(call.world, [...call.world.positions.values()], daysIn(call)) })

export const adminReports: Serves<'admin', keyof AdminReportMethods> = staffOnly({
  dailyReports: { either: reportOf((...asked) => ({ reports: dailyReports(...asked) })) },
  weeklyReports: {
    flat: ({ world, args }: Call<'weeks'>) => ({
      data: { reports: weeklyReports(world, [...world.positions.values()], args.number('weeks') ?? 3) },
    }),
  },
  maxProfitLossDays: { flat: reportOf(extremeDays) },
  cumulativePnl: { flat: reportOf((...asked) => ({ data: runningPnl(...asked) })) },
  cePeTypeWisePnl: { flat: reportOf((_, positions) => typeSplit(positions)) },
  tradeActivityMetrics: { flat: reportOf(tradeActivity) },
  currentOpenTradesStatus: { flat: reportOf(openStatus) },
  safeModeSpikes: { nested: (call: Call<'days'>) => ({ data: spikesOf(call.world, daysIn(call)) }) },
  mostProfitableDaysBots: {
    nested: ({ world, args }: Call<'limit'>) => ({
      data: { bots: profitableDaysBots(world, args.number('limit') ?? 10) },
    }),
  },
  adminPlansPurchaseGraph: { flat: (call: Call<'days'>) => ({ data: purchasesOf(call.world, daysIn(call)) }) },
})
