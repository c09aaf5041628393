import { formatRate, shortNumber, toNumber } from '@/shared/formats/formatters'
import { formatTime } from '@/shared/formats/times'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import { membersOf } from '@/shared/answers/rows'
import type { Metric } from '@/admin/dashboards/widgets/MetricStrip.vue'
import type { MarketRation, MarketRationLog, RationStatistics, RationTotals } from '@/types/marketRation'
import type { ChartProps } from '@/ui/chart/chart'
import type { Column } from '@/ui/columns'

export const totalsIn = (statistics: RationStatistics): RationTotals => statistics.summary ?? statistics
export const marketsIn = ({ ce_pe_by_market }: RationStatistics): MarketRation[] => membersOf(ce_pe_by_market)

/** The share of a log's suggestions that were positive, in percent with one decimal. */
export function ratioOf({ total_suggested, positive_count }: MarketRationLog): number {
  const suggested = toNumber(total_suggested)
  return suggested ? Math.round((toNumber(positive_count) / suggested) * 1000) / 10 : 0
}

export const pillTone = (ratio: unknown) =>
  gradeOf<Tone>(toNumber(ratio), [
    [60, 'profit'],
    [40, 'warn'],
    [-Infinity, 'loss'],
  ])

export function textTone(ratio: unknown): Tone {
  const share = toNumber(ratio)
  return share >= 60 ? 'profit' : share <= 20 ? 'loss' : 'warn'
}

export function metricsOf(totals: RationTotals, today: number): Metric[] {
  const logs = toNumber(totals.total_logs)
  const perLog = (sum: unknown) => (logs ? (toNumber(sum) / logs).toFixed(1) : '0')
  return [
    { label: 'Total Logs', value: shortNumber(logs), lines: [[`${today} today`]] },
    {
      label: 'Total Suggested',
      value: shortNumber(totals.total_suggested),
      lines: [[`${perLog(totals.total_suggested)} avg / log`]],
    },
    {
      label: 'Total Positive',
      value: shortNumber(totals.total_positive),
      lines: [[`${perLog(totals.total_positive)} avg / log`]],
    },
    {
      label: 'Positive Ratio',
      value: `${toNumber(totals.positive_ratio)}%`,
      tone: textTone(totals.positive_ratio),
      lines: [[`${toNumber(totals.total_positive)} / ${toNumber(totals.total_suggested)} positive/suggested`]],
    },
  ]
}

export const shareBars = (markets: readonly MarketRation[]): ChartProps => ({
  kind: 'bar',
  categories: markets.map(({ name }) => name),
  series: [
    { name: 'CE %', data: markets.map(({ ce }) => toNumber(ce)), color: 'profit', format: formatRate },
    { name: 'PE %', data: markets.map(({ pe }) => toNumber(pe)), color: 'loss', format: formatRate },
  ],
  axes: [{ min: 0, max: 100, format: (value) => `${Math.round(value)}%` }],
  legend: 'top',
  rotateCrowded: 30,
})

export const marketDonut = (markets: readonly MarketRation[], total: number): ChartProps => ({
  kind: 'donut',
  categories: markets.map(({ name }) => name),
  series: [{ name: 'Logs', data: markets.map(({ count }) => toNumber(count)) }],
  format: (count) => `${count} logs`,
  middle: { label: 'Total', value: String(total) },
  valueLabels: 'share',
})

const CLOCK = { hour: '2-digit', minute: '2-digit' } as const
const DAY_AND_CLOCK = { day: '2-digit', month: 'short', ...CLOCK } as const
export const dayAndTime = (time?: string | null) => formatTime(time, DAY_AND_CLOCK, { own: true })

export const marketName = ({ bot_type, bots_types_id }: MarketRationLog) => bot_type?.name || bots_types_id

const count = { num: true, format: (value: unknown) => String(toNumber(value)) }

export const logColumns = (time: 'Time' | 'Created'): Column<MarketRationLog>[] => [
  { name: 'id', label: 'ID', format: (id) => `#${String(id ?? '—')}` },
  { name: 'market', label: 'Market', value: marketName, isTitle: true },
  { name: 'bot', label: 'Bot', value: ({ bot }) => bot?.name },
  { name: 'total_suggested', label: 'Suggested', ...count },
  { name: 'positive_count', label: 'Positive', ...count },
  { name: 'ratio', label: 'Ratio', value: ratioOf },
  {
    name: 'created_at',
    label: time,
    whole: true,
    format: (at) => formatTime(String(at ?? ''), time === 'Time' ? CLOCK : DAY_AND_CLOCK, { own: true }),
  },
]
