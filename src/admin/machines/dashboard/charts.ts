import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS, toDate } from '@/shared/formats/times'
import type { MachineSourceHistory } from '@/types/machineDashboard'
import type { ChartPoint, ChartProps, ChartSeries } from '@/ui/chart/chart'

const PERCENT = { min: 0, max: 100, parts: 4 }

/** Leaves out points without a time or a value. */
function pointsOf<Point extends { recorded_at: string }>(points: readonly Point[], valueOf: (point: Point) => unknown) {
  return points.flatMap((point): ChartPoint[] => {
    const time = toDate(point.recorded_at)
    const value = toNumber(valueOf(point), NaN)
    return time && !Number.isNaN(value) ? [[time.getTime(), value]] : []
  })
}

const overTime = (series: ChartSeries[]): ChartProps => ({
  x: 'time',
  formatHead: (time) => formatTime(time, TIME_FORMS.dateTime, { own: true }),
  series: series.filter(({ data }) => data.length).map((one) => ({ smooth: true, ...one })),
})

/** Gives each queue a value at every time: a queue that a record doesn't name had no waiting jobs. */
function pendingSeries({ pending_queues }: MachineSourceHistory): ChartSeries[] {
  const points = recordsOf(pending_queues)
  const names = new Set(points.flatMap(({ queues }) => Object.keys(queues ?? {})))
  return [...names].map((name) => ({ name, data: pointsOf(points, ({ queues }) => queues?.[name] ?? 0) }))
}

export const chartsOf = (history: MachineSourceHistory): { title: string; chart: ChartProps }[] => [
  {
    title: 'CPU',
    chart: {
      ...overTime([{ name: 'CPU %', data: pointsOf(recordsOf(history.machine), ({ data }) => data?.cpu?.usage) }]),
      kind: 'area',
      axes: [PERCENT],
    },
  },
  {
    title: 'RAM',
    chart: {
      ...overTime([{ name: 'RAM %', data: pointsOf(recordsOf(history.ram), ({ usage_percent }) => usage_percent) }]),
      kind: 'area',
      axes: [{ ...PERCENT, format: (value) => `${value}%` }],
    },
  },
  {
    title: 'Queue Pending',
    chart: { ...overTime(pendingSeries(history)), kind: 'line', axes: [{ min: 0, whole: true }] },
  },
]
