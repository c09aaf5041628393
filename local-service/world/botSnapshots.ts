import type { BotReportSnapshot } from '@/types/botSnapshot'
import { positionsByBot } from './botRecord'
import type { BotRecord } from './bots'
import { dayNumber, isoText, sessionEnd, sessionStart, timeText } from './calendar'
import { bucketOf, openedIn } from './figures'
import type { Period } from './periods'
import type { Position } from './positions'
import type { World } from './world'

const MOMENTS = [
  { type: 'step', at: (day: number) => sessionStart(day) + 3 * 3_600_000 },
  { type: 'daily', at: sessionEnd },
]

const ID_STEP = 100_000

/**
 * Snapshots of the user's bots at noon and at the end of each day, worked out from the trades. An id names its bot, day
 * and moment.
 */
export function snapshotsOf(world: World, userId: number, period: Period): BotReportSnapshot[] {
  const byBot = positionsByBot(openedIn(world.positionsOf(userId), period))
  return [...byBot].flatMap(([bot, positions]) => {
    const days = new Set(positions.map(({ openedAt }) => dayNumber(openedAt)))
    return [...days].flatMap((day) => snapshotsOfDay(world, bot, openedIn(positions, { from: day, to: day }), day))
  })
}

export const botIdOf = (snapshotId: number) => snapshotId % ID_STEP

function snapshotsOfDay(world: World, bot: BotRecord, positions: Position[], day: number): BotReportSnapshot[] {
  return MOMENTS.flatMap(({ type, at }, place) => {
    const time = at(day)
    const opened = positions.filter(({ openedAt }) => openedAt <= time)
    if (time > world.time() || !opened.length) return []
    const bucket = bucketOf(world, opened, time)
    return [
      {
        id: (day * MOMENTS.length + place) * ID_STEP + bot.id,
        botId: bot.id,
        botName: bot.name,
        enableMarkets: bot.enableMarkets,
        createdAt: isoText(time),
        createdAtTime: timeText(time),
        type,
        netProfitAndLoss: bucket.totalPnL,
        netProfitAndLossInPercentage: bucket.totalPnLInPercentage,
        tradeCount: bucket.totalTrades,
        profitTradeCount: bucket.positiveTradeCount,
        lossTradeCount: bucket.negativeTradeCount,
        totalInvest: bucket.capital,
        peakInvested: bucket.peakBudget,
      },
    ]
  })
}
