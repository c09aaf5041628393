import { toNumber } from '@/shared/formats/formatters'
import { formatTime, toDate } from '@/shared/formats/times'
import type { DailyChecks, ServiceLogAnalytics, ServiceUptime } from '@/types/serviceLogs'
import type { ChartProps } from '@/ui/chart/chart'
import { counted } from './figures'

const clock = (time: number | string, form: Intl.DateTimeFormatOptions = {}) =>
  formatTime(time, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23', ...form })

/** Draws when checks failed, and how late the service was then. */
export function latencyChart(timeline: Readonly<NonNullable<ServiceLogAnalytics['failureTimeline']>>): ChartProps {
  const data = timeline.flatMap(({ x, y }) => {
    const at = toDate(x)?.getTime()
    return at === undefined ? [] : [{ x: at, y: toNumber(y), name: clock(at, { second: '2-digit' }) }]
  })
  return {
    kind: 'scatter',
    x: 'time',
    formatX: (at) => clock(at),
    legend: false,
    series: [{ name: 'Latency', data, color: 'loss', format: (seconds) => `${seconds}s latency` }],
    axes: [{ title: 'Latency (s)', format: (seconds) => `${seconds}s`, min: 0 }],
  }
}

/** Writes a calendar day as "Mar 09". Reading and writing it in UTC keeps the day the same in every time zone. */
function dayText({ date }: DailyChecks, year?: 'numeric'): string {
  const day = new Date(date?.slice(0, 10) ?? NaN)
  if (Number.isNaN(day.getTime())) return date ?? '—'
  return day.toLocaleDateString('en-US', { month: 'short', day: '2-digit', year, timeZone: 'UTC' })
}

export function dailyChart(days: readonly DailyChecks[]): ChartProps {
  const bars = { kind: 'bar', stack: 'checks' } as const
  return {
    categories: days.map((day) => dayText(day)),
    heads: days.map((day) => dayText(day, 'numeric')),
    format: counted,
    legend: 'top',
    series: [
      { ...bars, name: 'Up', color: 'profit', data: days.map(({ up }) => toNumber(up)) },
      { ...bars, name: 'Down', color: 'loss', data: days.map(({ down }) => toNumber(down)) },
    ],
  }
}

export function uptimeChart(services: readonly ServiceUptime[]): ChartProps {
  const series = (name: string, key: 'uptime24h' | 'uptime7d' | 'uptimeOverall', color: string) => ({
    name,
    color,
    data: services.map((service) => toNumber(service[key])),
    format: (percent: number) => `${percent.toFixed(1)}%`,
  })
  return {
    kind: 'bar',
    horizontal: true,
    valueLabels: true,
    legend: 'top',
    categories: services.map(({ name }) => name),
    axes: [{ min: 0, max: 100, format: (percent) => `${percent}%` }],
    series: [
      series('24h', 'uptime24h', 'accent'),
      series('7d', 'uptime7d', '#14b8a6'),
      series('Overall', 'uptimeOverall', '#8b5cf6'),
    ],
  }
}
