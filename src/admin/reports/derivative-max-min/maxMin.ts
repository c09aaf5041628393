import { formatPercent, formatRupee } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { Column } from '@/ui/columns'
import { like, rowsLike, type ReportAnswer } from '@/features/reports/widgets/reportAnswer'

const derivative = {
  id: '',
  name: '',
  script: '',
  market: '',
  open: 0,
  high: 0,
  low: 0,
  close: 0,
  gain: 0,
  gain_percent: 0,
}
const market = { market: '', count: 0, total_gain: 0, avg_gain: 0 }
type DerivativeRangeRow = typeof derivative
type MarketGainRow = typeof market

const summary = { date: '', total_derivatives: 0, total_gain: 0, avg_gain: 0, max_high: 0, min_low: 0 }

export const readMaxMin = (answer: ReportAnswer) => ({
  summary: like(summary, answer.summary),
  derivatives: rowsLike(derivative, answer.derivatives),
  best: rowsLike(market, answer.top10Markets),
  worst: rowsLike(market, answer.worst10Markets),
})

const amount = { num: true, sortable: true, format: formatRupee }
const gain = { ...amount, tone: signTone }

export const marketColumns: Column<MarketGainRow>[] = [
  { name: 'market', label: 'Market', sortable: true },
  { name: 'count', label: 'Count', num: true, align: 'center', sortable: true },
  { name: 'total_gain', label: 'Total Gain', ...gain },
  { name: 'avg_gain', label: 'Avg Gain', ...gain },
]

export const derivativeColumns: Column<DerivativeRangeRow>[] = [
  { name: 'name', label: 'Name', sortable: true },
  { name: 'script', label: 'Script', sortable: true, phone: 'line' },
  { name: 'market', label: 'Market', sortable: true },
  { name: 'open', label: 'Open', ...amount },
  { name: 'high', label: 'High', ...amount },
  { name: 'low', label: 'Low', ...amount },
  { name: 'close', label: 'Close', ...amount },
  { name: 'gain', label: 'Gain', ...gain, decides: true },
  {
    name: 'gain_percent',
    label: 'Gain %',
    ...gain,
    decides: true,
    format: (value) => formatPercent(value, { sign: 'always' }),
  },
]

export function cardsOf({
  summary: { total_derivatives, total_gain, max_high, min_low },
}: ReturnType<typeof readMaxMin>) {
  return [
    { label: 'Total Derivatives', value: total_derivatives },
    { label: 'Total Gain', value: formatRupee(total_gain), tone: signTone(total_gain) },
    { label: 'Max High', value: formatRupee(max_high) },
    { label: 'Min Low', value: formatRupee(min_low) },
  ]
}

export const captionOf = ({
  summary: { date, total_derivatives, total_gain, avg_gain },
}: ReturnType<typeof readMaxMin>) =>
  [
    `Date: ${date}`,
    `Total Derivatives: ${total_derivatives}`,
    `Total Gain: ${formatRupee(total_gain)}`,
    `Avg Gain: ${formatRupee(avg_gain)}`,
  ].join(' • ')
