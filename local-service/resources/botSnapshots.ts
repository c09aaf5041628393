import type { BotPnLSeries, BotReportSnapshot, BotSnapshotSummary, SnapshotDateGroup } from '@/types/botSnapshot'
import type { Call } from '../http/context'
import { notFound } from '../http/refusal'
import { botIdOf, snapshotsOf } from '../world/botSnapshots'
import { groupBy } from '../world/groupBy'
import { money } from '../world/random'
import { periodIn } from './lists'
import type { Serves } from '../http/serves'

const dayOf = ({ createdAt }: BotReportSnapshot) => createdAt.slice(0, 10)
const newestFirst = (one: BotReportSnapshot, other: BotReportSnapshot) => other.createdAt.localeCompare(one.createdAt)

function asked({ world, user, args }: Call): BotReportSnapshot[] {
  const botId = args.number('botId')
  const type = args.text('type')
  return snapshotsOf(world, user.id, periodIn(world, args))
    .filter((snapshot) => (botId === null || snapshot.botId === botId) && (type === null || snapshot.type === type))
    .sort(newestFirst)
}

function botReportSnapshots(call: Call): { data: SnapshotDateGroup[] } {
  const data = groupBy(asked(call), dayOf).map(([date, snapshots]) => ({
    dateKey: date,
    date,
    totalSnapshots: snapshots.length,
    totalBots: new Set(snapshots.map(({ botId }) => botId)).size,
    snapshots,
  }))
  return { data }
}

const endsOfDay = (call: Call) => asked(call).filter(({ type }) => type === 'daily')

function botPnLVsDate(call: Call): BotPnLSeries {
  const snapshots = endsOfDay(call).reverse()
  return {
    dates: groupBy(snapshots, dayOf).map(([date]) => date),
    bots: groupBy(snapshots, ({ botId }) => botId).map(([botId, own]) => ({
      botId,
      botName: own[0]?.botName ?? '',
      pnlData: own.map((snapshot) => ({
        date: dayOf(snapshot),
        netProfitAndLoss: snapshot.netProfitAndLoss,
        snapshotId: snapshot.id,
      })),
    })),
  }
}

function botReportSnapshotsSummary(call: Call): { bots: BotSnapshotSummary[] } {
  const bots = groupBy(endsOfDay(call), ({ botId }) => botId).flatMap(([, own]) => {
    const [latest] = own
    if (!latest) return []
    const sum = (key: 'netProfitAndLoss' | 'totalInvest' | 'tradeCount' | 'profitTradeCount' | 'lossTradeCount') =>
      money(own.reduce((total, snapshot) => total + snapshot[key], 0))
    return [
      {
        botId: latest.botId,
        botName: latest.botName,
        enableMarkets: latest.enableMarkets,
        netProfitAndLoss: sum('netProfitAndLoss'),
        peakInvested: Math.max(...own.map(({ peakInvested }) => peakInvested ?? 0)),
        totalInvest: sum('totalInvest'),
        tradeCount: sum('tradeCount'),
        profitTradeCount: sum('profitTradeCount'),
        lossTradeCount: sum('lossTradeCount'),
        latestSnapshotId: latest.id,
      },
    ]
  })
  return { bots }
}

function botReportSnapshotDetails({ world, user, args }: Call) {
  const id = args.number('snapshotId') ?? 0
  const found = world.botsOf(user.id).find((bot) => bot.id === botIdOf(id))
  if (!found) throw notFound('Snapshot')
  return { id, botId: found.id, botName: found.name }
}

export const snapshotMethods: Serves<
  'bot',
  'botReportSnapshots' | 'botPnLVsDate' | 'botReportSnapshotsSummary' | 'botReportSnapshotDetails'
> = {
  botReportSnapshots: { flat: botReportSnapshots },
  botPnLVsDate: { flat: botPnLVsDate },
  botReportSnapshotsSummary: { flat: botReportSnapshotsSummary },
  botReportSnapshotDetails: { flat: botReportSnapshotDetails },
}
