import { toNumber } from '@/shared/formats/formatters'
import { formatDay, parseServerTime } from '@/shared/formats/times'
import type { BotPnlPoint, BotPnLSeries, BotReportSnapshot } from '@/types/botSnapshot'
import type { ChartSeries } from '@/ui/chart/chart'

export interface BotGroup {
  botId: number
  botName: string
  enableMarkets?: string | null
  snapshots: BotReportSnapshot[]
}

const time = ({ createdAt }: BotReportSnapshot) => parseServerTime(createdAt)?.getTime() ?? 0

/** Groups a date's snapshots by bot: the bots by name, the snapshots of each newest first. */
export function botGroupsOf(snapshots: readonly BotReportSnapshot[]): BotGroup[] {
  const groups = new Map<number, BotGroup>()
  for (const snapshot of snapshots) {
    const { botId, botName, enableMarkets } = snapshot
    const group: BotGroup = groups.get(botId) ?? { botId, botName: botName ?? '', enableMarkets, snapshots: [] }
    groups.set(botId, group)
    group.snapshots.push(snapshot)
  }
  for (const group of groups.values()) group.snapshots.sort((one, other) => time(other) - time(one))
  return [...groups.values()].sort((one, other) => one.botName.localeCompare(other.botName))
}

const GREENS = ['#22c55e', '#10b981', '#059669', '#047857', '#16a34a']
const REDS = ['#ef4444', '#dc2626', '#b91c1c', '#991b1b', '#f87171']
const OTHERS = [
  '#3b82f6',
  '#8b5cf6',
  '#ec4899',
  '#f59e0b',
  '#10b981',
  '#ef4444',
  '#06b6d4',
  '#f97316',
  '#84cc16',
  '#a855f7',
  '#14b8a6',
  '#f43f5e',
  '#6366f1',
  '#eab308',
  '#22d3ee',
]

/** Colours a bot's bars: green if it earns and red if it loses, in a shade by its place in the list. */
function barColor(points: readonly BotPnlPoint[], place: number): string | undefined {
  const sum = points.reduce((total, { netProfitAndLoss }) => total + toNumber(netProfitAndLoss), 0)
  const colors = sum > 0 ? GREENS : sum < 0 ? REDS : OTHERS
  return colors[place % colors.length]
}

/** Writes a day without its year, for the axis of a chart. */
export const shortDay = (date: number | string) => formatDay(String(date), { day: '2-digit', month: 'short' })

/**
 * Makes one series for each bot, with a gap where it has no snapshot. `snapshotIds` holds the snapshot of each point,
 * by series and by place.
 */
export function chartOf(data: BotPnLSeries | null) {
  const bots = (data?.bots ?? []).map(({ botName, pnlData }, place) => {
    const byDate = new Map(pnlData?.map((point) => [point.date, point]))
    const points = (data?.dates ?? []).map((date) => byDate.get(date))
    const shown = points.filter((point) => point !== undefined)
    return {
      ids: points.map((point) => point?.snapshotId),
      series: { name: botName ?? '', data: points.map((point) => (point ? toNumber(point.netProfitAndLoss) : null)) },
      color: barColor(shown, place),
    }
  })
  return {
    dates: data?.dates ?? [],
    lines: bots.map(({ series }): ChartSeries => ({ ...series, kind: 'line', smooth: true, width: 2 })),
    bars: bots.map(({ series, color }): ChartSeries => ({ ...series, kind: 'bar', color })),
    snapshotIds: bots.map(({ ids }) => ids),
  }
}
