import { toNumber } from '@/shared/formatters'
import { formatTime, TIME_FORMS, type TimeLike } from '@/shared/times'
import type { PendingPoint, QueueMetricPoint } from '@/types/queueAlert'
import type { ChartSeries } from '@/ui/chart/chart'

const moment = ({ x }: PendingPoint) => Date.parse(x)

/** Only of one queue, where one is chosen. */
export const ofQueue = <Point extends PendingPoint>(points: readonly Point[], queue: string | null) =>
  queue ? points.filter(({ queue_name }) => queue_name === queue) : points

export const queuesIn = (points: readonly PendingPoint[]) => [...new Set(points.map(({ queue_name }) => queue_name))]

/** What waited in each queue. */
export const spikes = (points: readonly PendingPoint[]): ChartSeries[] =>
  queuesIn(points).map((name) => ({
    name,
    data: ofQueue(points, name).map((point) => [moment(point), toNumber(point.pending)]),
    ...{ smooth: true, points: true },
  }))

export const metrics = (points: readonly QueueMetricPoint[]): ChartSeries[] => [
  { name: 'Pending', data: points.map((point) => [moment(point), toNumber(point.pending)]), smooth: true },
  { name: 'Workers', data: points.map((point) => [moment(point), toNumber(point.workers)]), smooth: true },
  {
    ...{ name: 'RAM (MB)', smooth: true, axis: 1 },
    data: points.map((point) => [moment(point), Math.round(toNumber(point.memory_mb) * 10) / 10]),
  },
]

const CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
export const clockText = (time: number | string) => formatTime(time, CLOCK)
/** 03 Jan 09:05 */
export const momentText = (time: number | string) => `${formatTime(time, TIME_FORMS.shortDay)} ${clockText(time)}`

const NONE = { missing: '-' }
export const recordedText = (time: unknown) => formatTime(time as TimeLike, TIME_FORMS.exact, NONE)
export const peakTime = (time: TimeLike) => formatTime(time, { hour: '2-digit', minute: '2-digit' }, NONE)
