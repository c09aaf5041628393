import { money, toNumber } from '@/shared/formats/formatters'
import { signTone, type Tone } from '@/shared/formats/tones'
import type { ProjectionMonth, ProjectionResult } from '@/types/projection'
import type { Column } from '@/ui/columns'

/** Writes a count in the digit grouping of the browser's language. */
export const formatCount = (value: unknown) => toNumber(value).toLocaleString()

/** Writes a value above 0 by `format`, and any other as `none`. */
const orNone = (none: string, format: (value: unknown) => string) => (value: unknown) =>
  Number(value) > 0 ? format(value) : none

const inTone =
  (tone: Tone) =>
  (value: unknown): Tone =>
    Number(value) > 0 ? tone : 'neutral'

const rupees = (name: keyof ProjectionMonth, label: string): Column<ProjectionMonth> => ({
  name,
  label,
  num: true,
  format: money.short,
})

export const monthColumns: Column<ProjectionMonth>[] = [
  { name: 'month', label: 'Mth', align: 'center' },
  { name: 'bots', label: 'Bots', num: true, format: formatCount },
  {
    name: 'bots_added',
    label: '+Bots',
    num: true,
    align: 'center',
    format: orNone('-', (count) => `+${formatCount(count)}`),
    tone: inTone('profit'),
  },
  rupees('monthly_profit', 'Profit'),
  rupees('salary_cost', 'Salary'),
  rupees('server_cost', 'Server'),
  rupees('total_cost', 'Costs'),
  { ...rupees('balance_after_costs', 'Net'), tone: signTone },
  {
    ...rupees('sacrificed_fund', 'SacFund'),
    format: orNone('0', money.short),
    tone: (fund) => (fund ? undefined : 'neutral'),
  },
  { ...rupees('pool_draw', 'Draw'), format: orNone('-', money.short), tone: inTone('warn') },
  rupees('pool_remaining', 'Pool Left'),
]

export const drawColumns: Column<ProjectionResult['fundingMonths'][number]>[] = [
  { name: 'month', label: 'Month', align: 'center' },
  { name: 'amount', label: 'Draw', num: true, format: money.short, tone: () => 'warn' },
  { name: 'purpose', label: 'Purpose' },
]
