import { formatRate, magnitude } from '@/shared/formats/formatters'
import type {
  DeclinedSignupStats,
  OnboardingStats,
  Share,
  UserActivitySeries,
  UserGrowthSeries,
} from '@/types/platform'
import type { ChartProps, ChartSeries } from '@/ui/chart/chart'
import { counted, COUNTS, numbers } from '../widgets/axes'
import type { Slice } from '../widgets/slices'
import { rowsOf } from '@/shared/answers/rows'

type Loaded<Part> = Partial<Part> | null

/** What a chart over labels needs. Series without counts are left out, so that the chart says that it is empty. */
const along = (
  labels: string[] | undefined,
  counts: readonly unknown[] | undefined,
  series: ChartSeries[],
): ChartProps => ({
  categories: rowsOf(labels),
  axes: [COUNTS],
  legend: 'top',
  series: rowsOf(counts).length ? series : [],
})

export const growthChart = (growth: Loaded<UserGrowthSeries>): ChartProps => ({
  kind: 'area',
  ...along(growth?.labels, growth?.counts, [
    { name: 'Email', data: numbers(growth?.emailCounts), color: '#60a5fa', format: counted('users') },
    { name: 'Google', data: numbers(growth?.googleCounts), color: '#ef4444', format: counted('users') },
    { name: 'Telegram', data: numbers(growth?.telegramCounts), color: '#22c55e', format: counted('users') },
    { name: 'Active Bots', data: numbers(growth?.activeBotCounts), color: '#22d3ee', format: counted('bots') },
    { name: 'Total', data: numbers(growth?.counts), color: '#eab308', dashed: true, format: counted('users') },
  ]),
})

export const activityChart = (activity: Loaded<UserActivitySeries>): ChartProps => ({
  kind: 'bar',
  ...along(activity?.labels, activity?.labels, [
    { name: 'Logins', data: numbers(activity?.loginCounts), color: '#5b8def' },
    { name: 'New Users', data: numbers(activity?.signupCounts), color: '#22c55e' },
    { name: 'Trades', data: numbers(activity?.tradeCounts), color: '#eab308' },
  ]),
})

export function onboardingChart(onboarding: Partial<OnboardingStats>): ChartProps {
  const steps = rowsOf(onboarding.steps)
  return {
    kind: 'bar',
    rotate: 30,
    ...along(
      steps.map(({ name }) => name),
      steps,
      [
        { name: 'Completed', data: numbers(steps.map(({ completed }) => completed)), color: 'profit' },
        { name: 'Pending', data: numbers(steps.map(({ pending }) => pending)), color: '#94a3b8' },
      ],
    ),
  }
}

export function placesChart(shares: readonly Share[] | undefined, color: string): ChartProps {
  const places = rowsOf(shares)
  return {
    kind: 'bar',
    horizontal: true,
    categories: places.map(({ label }) => label),
    axes: [COUNTS],
    legend: false,
    series: [{ name: 'Users', data: numbers(places.map(({ count }) => count)), color }],
    details: (index) => {
      const { count, percentage } = places[index] ?? {}
      return [{ label: `${magnitude.fine(count)} users (${formatRate(percentage)})` }]
    },
  }
}

const COUNTRY_COLORS = ['#ef4444', '#f97316', '#eab308', '#22c55e', '#22d3ee', '#5b8def', '#a78bfa', '#ec4899']
const MORE_COLORS = ['#5a6577', '#94a3b8']
const PALETTE = [...COUNTRY_COLORS, ...MORE_COLORS]

export const countrySlices = ({ countryCounts }: Partial<DeclinedSignupStats>): Slice[] =>
  rowsOf(countryCounts).map(({ country: label, count }, place) => ({
    label,
    count,
    color: PALETTE[place % PALETTE.length] ?? '',
  }))
