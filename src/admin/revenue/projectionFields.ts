import type { Field } from '@/shared/forms/fields'
import type { ProjectionParams } from '@/types/projection'

const FIELDS: (Field<keyof ProjectionParams> & { initial: number })[] = [
  { name: 'botCount', label: 'Start Bots', initial: 1, min: 1, hint: 'Auto-optimized from total capital' },
  { name: 'botAverageProfit', label: 'Profit/Bot ₹/mo', initial: 5_000, min: 0, step: 1_000 },
  { name: 'botInvestment', label: 'Capital/Bot ₹', initial: 30_000, min: 0, step: 5_000 },
  { name: 'months', label: 'Months', initial: 60, min: 1, max: 120 },
  { name: 'serverCosting', label: 'Server ₹/mo', initial: 4_140, min: 0 },
  { name: 'salaryCosting', label: 'Salary ₹/mo', initial: 20_000, min: 0, step: 5_000 },
  { name: 'partners', label: 'Partners', initial: 2, min: 1 },
  { name: 'serverCostPer100Bots', label: 'Server/100 Bots ₹', initial: 4_140, min: 0 },
]

export const PROJECTION_FIELDS: Field[] = FIELDS.map((field) => ({ ...field, kind: 'number' }))

export const initialParams = (): Record<string, unknown> =>
  Object.fromEntries(FIELDS.map(({ name, initial }) => [name, initial]))

/** The parameters to send. An emptied field is sent as an empty text, which the service judges. */
export const toParams = (values: Record<string, unknown>): ProjectionParams =>
  Object.fromEntries(FIELDS.map(({ name }) => [name, values[name] ?? '']))
