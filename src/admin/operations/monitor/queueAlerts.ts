import { toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS, toDate, type TimeLike } from '@/shared/formats/times'
import type { PendingPoint, QueueMetricPoint } from '@/types/queueAlert'
import type { ChartPoint, ChartSeries } from '@/ui/chart/chart'

const moment = ({ x }: PendingPoint) => toDate(x)?.getTime() ?? NaN

/** Keeps the points of the chosen queue; without a choice, all points. */
export const ofQueue = <Point extends PendingPoint>(points: readonly Point[], queue: string | null) =>
  queue ? points.filter(({ queue_name }) => queue_name === queue) : points

export const queuesIn = (points: readonly PendingPoint[]) => [...new Set(points.map(({ queue_name }) => queue_name))]

/** Draws how many jobs waited, with a line for each queue. */
export const spikes = (points: readonly PendingPoint[]): ChartSeries[] =>
  queuesIn(points).map((name) => ({
    name,
    data: ofQueue(points, name).map((point) => [moment(point), toNumber(point.pending)]),
    smooth: true,
    points: true,
  }))

export function metrics(points: readonly QueueMetricPoint[]): ChartSeries[] {
  const queues = queuesIn(points).map((name) => ofQueue(points, name))
  /** Joins the points of all queues into one series. A gap after each queue keeps its line apart from the next. */
  const lines = (valueOf: (point: QueueMetricPoint) => number) =>
    queues.flatMap((own) => [
      ...own.map((point): ChartPoint => [moment(point), valueOf(point)]),
      ...own.slice(-1).map((last): ChartPoint => [moment(last), null]),
    ])
  return [
    { name: 'Pending', data: lines(({ pending }) => toNumber(pending)), smooth: true },
    { name: 'Workers', data: lines(({ workers }) => toNumber(workers)), smooth: true },
    {
      name: 'RAM (MB)',
      smooth: true,
      axis: 1,
      data: lines(({ memory_mb }) => Math.round(toNumber(memory_mb) * 10) / 10),
    },
  ]
}

const CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
export const clockText = (time: number | string) => formatTime(time, CLOCK)
/** Writes a time as "03 Jan 09:05". */
export const momentText = (time: number | string) => `${formatTime(time, TIME_FORMS.shortDay)} ${clockText(time)}`

const NONE = { missing: '-' }
export const recordedText = (time: unknown) => formatTime(time as TimeLike, TIME_FORMS.exact, NONE)
export const peakTime = (time: TimeLike) => formatTime(time, { hour: '2-digit', minute: '2-digit' }, NONE)
