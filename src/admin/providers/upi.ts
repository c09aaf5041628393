import type { UpiPayeeConfig } from '@/types/provider'

const UPI_ID = /^[a-zA-Z0-9._-]{2,256}@[a-zA-Z]{2,64}$/

/** Tells whether a text has the form of a UPI id. An empty text is allowed. */
export const isUpiId = (text: string) => !text.trim() || UPI_ID.test(text.trim())

/** The link by which one rupee is paid to the payee, or an empty text without a UPI id. */
export function previewLink({ upi_id, payee_name, note }: UpiPayeeConfig): string {
  if (!upi_id.trim()) return ''
  const parts = [
    `pa=${encodeURIComponent(upi_id.trim())}`,
    `pn=${encodeURIComponent(payee_name.trim() || 'Orvix Bot')}`,
    'am=1.00',
    'cu=INR',
  ]
  if (note.trim()) parts.push(`tn=${encodeURIComponent(note.trim())}`)
  return `upi://pay?${parts.join('&')}`
}

const textOf = (value: unknown) => String(value ?? '')

/** Reads the payee from the service's settings: flags may come as numbers, and texts may be missing. */
export const payeeOf = ({ enabled, upi_id, payee_name, note }: Record<string, unknown>): UpiPayeeConfig => ({
  enabled: Boolean(enabled),
  upi_id: textOf(upi_id),
  payee_name: textOf(payee_name),
  note: textOf(note),
})
