import { formatNumber, toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import { choices } from '@/shared/forms/fields'
import type { CreemTransaction } from '@/types/creemTransaction'
import type { Column } from '@/ui/columns'
import { currencySymbol } from '../plans/widgets/revenueAmount'

export const STATUSES: Record<string, { label: string; tone: Tone }> = {
  paid: { label: 'Paid', tone: 'profit' },
  pending: { label: 'Pending', tone: 'warn' },
  declined: { label: 'Declined', tone: 'loss' },
  refunded: { label: 'Refunded', tone: 'warn' },
  partialRefund: { label: 'Partial Refund', tone: 'warn' },
  chargedBack: { label: 'Charged Back', tone: 'warn' },
  canceled: { label: 'Canceled', tone: 'loss' },
  uncollectible: { label: 'Uncollectible', tone: 'loss' },
  void: { label: 'Void', tone: 'loss' },
}

export const STATUS_FIELD = {
  name: 'status',
  label: 'Status',
  options: [
    { label: 'All', value: '' },
    ...choices(Object.fromEntries(Object.entries(STATUSES).map(([value, { label }]) => [value, label]))),
  ],
}

/** Tells what was bought: a subscription, which is paid by invoice, or anything else. */
export function kindOf({ type }: CreemTransaction): { value: string; tone?: Tone } {
  if (type === 'invoice') return { value: 'Subscription', tone: 'info' }
  return { value: 'Payment', tone: type === 'payment' ? 'accent' : undefined }
}

const units = (hundredths: unknown) => formatNumber(toNumber(hundredths, NaN) / 100, { decimals: 2 })

export function amountOf({ amount_paid, amount, currency }: CreemTransaction): string {
  const paid = units(amount_paid ?? amount)
  const code = currency || 'USD'
  return paid === '—' ? paid : (currencySymbol(code) ?? `${code.toUpperCase()} `) + paid
}

export const columns: Column<CreemTransaction>[] = [
  { name: 'created_at', label: 'Date', format: (_, { created_at }) => formatTime(created_at, TIME_FORMS.date) },
  { name: 'id', label: 'Transaction' },
  { name: 'customer', label: 'Customer', isTitle: true },
  { name: 'description', label: 'Description' },
  { name: 'type', label: 'Type' },
  { name: 'amount', label: 'Amount', num: true, decides: true, format: (_, transaction) => amountOf(transaction) },
  { name: 'tax_amount', label: 'Tax', num: true, format: units },
  { name: 'refunded_amount', label: 'Refunded', num: true, format: units },
  { name: 'status', label: 'Status', decides: true },
]
