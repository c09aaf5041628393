import { formatMoney, toNumber } from '@/shared/formats/formatters'
import { formatDay, formatTime, TIME_FORMS } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { PlanInvoice } from '@/types/wallet'

export const STATUS_TONES: Partial<Record<string, Tone>> = { paid: 'profit', pending: 'warn', refused: 'loss' }

const FORM = { ...TIME_FORMS.date, day: '2-digit' } as const

/** Writes a day as it stands, since it is the same everywhere, and a point in time in the device's own time zone. */
const dateText = (time?: string | null) =>
  time && /^\d{4}-\d\d-\d\d$/.test(time) ? formatDay(time, FORM) : formatTime(time, FORM)

function periodOf({ is_lifetime, period_start, period_end }: PlanInvoice): string {
  if (is_lifetime) return 'Lifetime access'
  return period_start && period_end ? `${dateText(period_start)} – ${dateText(period_end)}` : ''
}

export const metaOf = (receipt: PlanInvoice): string[] =>
  [
    receipt.number,
    dateText(receipt.paid_at ?? receipt.issued_at),
    periodOf(receipt),
    receipt.payment_reference && `Ref ${receipt.payment_reference}`,
  ].flatMap((part) => part || [])

export const amountOf = ({ total }: PlanInvoice) => formatMoney(toNumber(total), { decimals: 0 })

export const methodOf = ({ payment_method }: PlanInvoice) => (payment_method || 'manual').toUpperCase()
