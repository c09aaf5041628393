import { shortCount, toNumber } from '@/shared/formats/formatters'
import { formatDay } from '@/shared/formats/times'
import type { UiDashboardData } from '@/types/usage'
import type { ChartProps } from '@/ui/chart/chart'
import { COUNTS } from '../widgets/axes'
import { rowsOf } from '@/shared/answers/rows'

const capitalised = (text: string) => text.replace(/(^|\s)\S/g, (start) => start.toUpperCase())

/** Writes "page_view" as "Page View". Only the first underscore becomes a blank. */
export const activityLabel = (type?: string | null) => capitalised((type ?? '').replace('_', ' '))

/** Writes "max_hedge" as "Max Hedge". */
export const fieldLabel = (field?: string | null) => capitalised((field ?? '').replaceAll('_', ' '))

const LONGEST = 30
export function shortName(name?: string | null): string {
  const whole = name ?? ''
  return whole.length > LONGEST ? `${whole.slice(0, LONGEST - 2)}…` : whole
}

type Activities = UiDashboardData['userActivities']
type Modifications = UiDashboardData['botModifications']

const countsIn = (rows: readonly { count?: unknown }[]) => rows.map(({ count }) => toNumber(count))

export function typeDonut(activities: Activities): ChartProps {
  const types = rowsOf(activities?.typeDistribution)
  const counts = countsIn(types)
  const total = counts.reduce((sum, count) => sum + count, 0)
  return {
    kind: 'donut',
    categories: types.map(({ type }) => activityLabel(type)),
    series: [{ name: 'Activities', data: counts }],
    middle: { label: 'Total', value: shortCount(total) },
    legend: true,
  }
}

export function dailyActivities(activities: Activities): ChartProps {
  const days = rowsOf(activities?.dailyTrend)
  return {
    kind: 'bar',
    categories: days.map(({ dateLabel }) => dateLabel),
    series: [{ name: 'Activities', data: countsIn(days) }],
    rotate: 45,
    axes: [COUNTS],
  }
}

export function hourlyPages(activities: Activities): ChartProps {
  const hours = rowsOf(activities?.hourlyPageStacks?.categories)
  return {
    kind: 'bar',
    categories: hours.map((hour) => `${hour}:00`),
    series: rowsOf(activities?.hourlyPageStacks?.series).map(({ name, data }) => ({
      name: shortName(name),
      data: rowsOf(data).map((count) => toNumber(count)),
      stack: 'pages',
    })),
    axes: [COUNTS],
    legend: true,
  }
}

export function dailyModifications(modifications: Modifications): ChartProps {
  const days = rowsOf(modifications?.dailyTrend)
  const users = rowsOf(modifications?.dailyUserCounts)
  return {
    kind: 'bar',
    categories: days.map(({ dateLabel }) => dateLabel),
    series: [
      { name: 'Modifications', data: countsIn(days) },
      {
        name: 'Unique Users',
        kind: 'line',
        axis: 1,
        color: 'warn',
        data: days.map((_, place) => toNumber(users[place]?.uniqueUsers)),
      },
    ],
    axes: [{ whole: true }, { whole: true }],
    legend: false,
  }
}

export function changedFields(modifications: Modifications): ChartProps {
  const fields = rowsOf(modifications?.topChangedFields)
  return {
    kind: 'bar',
    horizontal: true,
    categories: fields.map(({ field }) => fieldLabel(field)),
    series: [{ name: 'Changes', data: countsIn(fields) }],
    valueLabels: true,
  }
}

/** Draws the visits of each day and the number of addresses that they came from. */
export function visitTrend(
  days: readonly { date?: string | null; visits?: unknown; unique_ips?: unknown }[],
  labelOf: (date?: string | null) => string = formatDay,
): ChartProps {
  return {
    kind: 'line',
    categories: days.map(({ date }) => labelOf(date)),
    series: [
      { name: 'Visits', data: days.map(({ visits }) => toNumber(visits)) },
      { name: 'Unique IPs', color: 'profit', data: days.map(({ unique_ips }) => toNumber(unique_ips)) },
    ],
    axes: [COUNTS],
    legend: 'top',
  }
}
