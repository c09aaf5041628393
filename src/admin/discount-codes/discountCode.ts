import { formatNumber, toNumber } from '@/shared/formats/formatters'
import { isUnset, type Field, type FieldValues } from '@/shared/forms/fields'
import type { DiscountCode, NewDiscountCode } from '@/types/discountCode'
import type { SubscriptionPlan } from '@/types/plan'
import type { Column } from '@/ui/columns'

/** Writes how much a code takes off the price. */
export function valueText({ type, percentage, amount_cents, currency }: DiscountCode): string {
  if (type === 'percentage') return `${toNumber(percentage)}%`
  if (type !== 'fixed' || !toNumber(amount_cents)) return '-'
  return `${currency || 'USD'} ${formatNumber(toNumber(amount_cents) / 100, { decimals: 2 })}`
}

export const columns: Column<DiscountCode>[] = [
  { name: 'code', label: 'Code', sortable: true, isTitle: true },
  { name: 'name', label: 'Name', sortable: true },
  { name: 'type', label: 'Type', sortable: true },
  { name: 'value', label: 'Value', decides: true, value: valueText },
  { name: 'duration', label: 'Duration', sortable: true },
  {
    name: 'products',
    label: 'Products',
    num: true,
    value: ({ applies_to_provider_product_ids: products }) => products?.length ?? 0,
  },
  { name: 'redeem_count', label: 'Redeemed', num: true, sortable: true, decides: true },
  { name: 'status', label: 'Status', sortable: true, decides: true },
]

/** Finds the discounts whose code or name contains the text. */
export function found(codes: readonly DiscountCode[], search: string): readonly DiscountCode[] {
  const text = search.trim().toLowerCase()
  if (!text) return codes
  return codes.filter(({ code, name }) => [code, name].some((field) => field?.toLowerCase().includes(text)))
}

export const usualForm = (): FieldValues => ({
  name: '',
  code: '',
  type: 'percentage',
  duration: 'once',
  percentage: 10,
  amount_cents: 1000,
  currency: 'USD',
  max_redemptions: null,
  duration_in_months: null,
  applies_to_plan_ids: [],
})

const same = (...values: string[]) => values.map((value) => ({ label: value, value }))
const isPercentage = ({ type }: FieldValues) => type === 'percentage'
const isFixed = ({ type }: FieldValues) => type === 'fixed'
const isRepeating = ({ duration }: FieldValues) => duration === 'repeating'

/** The fields of the form. `hint` is shown below the choice of plans. */
export const formFields = (plans: readonly SubscriptionPlan[], hint: string): Field[] => [
  { name: 'name', label: 'Name' },
  { name: 'code', label: 'Code (optional)', exact: true },
  { name: 'type', label: 'Type', options: same('percentage', 'fixed') },
  { name: 'duration', label: 'Duration', options: same('once', 'forever', 'repeating') },
  { name: 'percentage', label: 'Percentage', kind: 'number', when: isPercentage },
  { name: 'amount_cents', label: 'Amount (cents)', kind: 'number', when: isFixed },
  { name: 'currency', label: 'Currency (e.g. USD)', exact: true, when: isFixed },
  { name: 'max_redemptions', label: 'Max redemptions (optional)', kind: 'number' },
  { name: 'duration_in_months', label: 'Duration in months', kind: 'number', when: isRepeating },
  {
    name: 'applies_to_plan_ids',
    label: 'Applies to plans',
    options: plans.map(({ id, name }) => ({ label: name, value: id })),
    multiple: true,
    chips: true,
    hint,
  },
]

/**
 * The discount to create for a filled form. Values that don't belong to its kind stay in the form and are sent as null.
 */
export function discountIn(form: FieldValues): NewDiscountCode {
  const text = (name: string) => (isUnset(form[name]) ? null : String(form[name]))
  const number = (name: string) => (isUnset(form[name]) ? null : toNumber(form[name]))
  const plans = form.applies_to_plan_ids
  return {
    name: text('name') ?? '',
    code: text('code'),
    type: text('type') ?? '',
    duration: text('duration') ?? '',
    percentage: isPercentage(form) ? number('percentage') : null,
    amount_cents: isFixed(form) ? number('amount_cents') : null,
    currency: isFixed(form) ? text('currency') : null,
    max_redemptions: number('max_redemptions'),
    duration_in_months: isRepeating(form) ? number('duration_in_months') : null,
    applies_to_plan_ids: Array.isArray(plans) ? plans.map(Number) : [],
  }
}
