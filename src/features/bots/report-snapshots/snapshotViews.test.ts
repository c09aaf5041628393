import { expect, it } from 'vitest'
import type { BotPnLSeries, BotReportSnapshot } from '@/types/botSnapshot'
import { botGroupsOf, chartOf } from './snapshotViews'

const snapshot = (id: number, botId: number, botName: string, createdAt: string): BotReportSnapshot => ({
  id,
  botId,
  botName,
  createdAt,
  createdAtTime: '',
  netProfitAndLoss: 0,
  netProfitAndLossInPercentage: 0,
  tradeCount: 0,
  profitTradeCount: 0,
  lossTradeCount: 0,
  totalInvest: 0,
})

it("groups a date's snapshots by bot: the bots by name, the snapshots newest first", () => {
  const groups = botGroupsOf([
    snapshot(1, 7, 'Zeta', '2026-01-05T10:00:00+05:30'),
    snapshot(2, 8, 'alpha', '2026-01-05T10:00:00+05:30'),
    snapshot(3, 7, 'Zeta', '2026-01-05T09:00:00+00:00'),
    snapshot(4, 7, 'Zeta', '1:05:00 pm, 5/1/2026'),
  ])
  expect(groups.map(({ botName, snapshots }) => [botName, ...snapshots.map(({ id }) => id)])).toEqual([
    ['alpha', 2],
    ['Zeta', 3, 4, 1],
  ])
})

const point = (date: string, netProfitAndLoss: number, snapshotId: number) => ({ date, netProfitAndLoss, snapshotId })

it('leaves gaps in the chart where a bot has no snapshot, and leads from each point to its snapshot', () => {
  const data: BotPnLSeries = {
    dates: ['Mon', 'Tue', 'Wed'],
    bots: [
      { botId: 1, botName: 'Up', pnlData: [point('Wed', 30, 3), point('Mon', 10, 1), point('Mon', 20, 2)] },
      { botId: 2, botName: 'Down', pnlData: [point('Tue', -5, 4)] },
      { botId: 3, botName: 'Idle', pnlData: [] },
    ],
  }
  const { lines, bars, snapshotIds } = chartOf(data)
  expect(lines.map((line) => line.data)).toEqual([
    [20, null, 30],
    [null, -5, null],
    [null, null, null],
  ])
  expect(snapshotIds[0]).toEqual([2, undefined, 3])
  expect(bars.map(({ color }) => color)).toEqual(['#22c55e', '#dc2626', '#ec4899'])
  expect(chartOf(null).lines).toEqual([])
})
