import { magnitude } from '@/shared/formats/formatters'
import { formatDay, TIME_FORMS } from '@/shared/formats/times'
import type { EmailClickStats } from '@/types/emailClicks'
import type { ChartProps } from '@/ui/chart/chart'
import { COUNTS } from '../../dashboards/widgets/axes'
import { donut, type Slice } from '../../dashboards/widgets/slices'

const CLICKS = '#60a5fa'
const USERS = '#22c55e'

export const dailyChart = ({ daily_trend }: EmailClickStats, isNarrow: boolean): ChartProps => ({
  kind: 'area',
  legend: 'top',
  axes: [COUNTS],
  format: magnitude.whole,
  categories: daily_trend.map(({ date }) => formatDay(date, TIME_FORMS.dayAndMonth)),
  xLabels: isNarrow ? 5 : undefined,
  series: [
    {
      name: 'Clicks',
      data: daily_trend.map(({ clicks }) => clicks),
      color: CLICKS,
      smooth: true,
      width: 2,
      fill: 0.14,
    },
    {
      name: 'Unique users',
      data: daily_trend.map(({ users }) => users),
      color: USERS,
      smooth: true,
      dashed: true,
      width: 1.5,
      fill: 0.04,
    },
  ],
})

export const hourlyChart = ({ hourly_trend }: EmailClickStats, isNarrow: boolean): ChartProps => ({
  kind: 'bar',
  barWidth: 62,
  axes: [COUNTS],
  categories: hourly_trend.map(({ hour }) => String(hour)),
  heads: hourly_trend.map(({ hour }) => `${hour}:00 - ${hour}:59`),
  xLabels: isNarrow ? 6 : undefined,
  series: [{ name: 'Clicks', data: hourly_trend.map(({ clicks }) => clicks), color: CLICKS, format: magnitude.whole }],
})

export const mixChart = (mix: readonly Slice[], { summary }: EmailClickStats): ChartProps => ({
  ...donut(mix, 'clicks', summary.period),
  details: (index) => [{ label: `${magnitude.whole(mix[index]?.count)} clicks` }],
  middle: { label: 'Clicks', value: magnitude.whole(summary.period) },
})
