import { compactSteps, formatMoney, formatPercent, toNumber } from '@/shared/formats/formatters'

const COMPACT = { steps: compactSteps({ L: 1, K: 1 }), decimals: 0 }

export const signedAmount = (value: unknown) => formatMoney(toNumber(value), { sign: 'always', minusPlace: 'after' })
export const signedPercent = (value: number) => formatPercent(value, { sign: 'always' })

/** Shortens lakhs and thousands, to one decimal. */
export const compactAmount = (value: unknown) => formatMoney(toNumber(value), { ...COMPACT, minusPlace: 'after' })
export const signedCompact = (value: unknown) =>
  formatMoney(toNumber(value), { ...COMPACT, sign: 'always', minusPlace: 'after' })

/** Writes the P&L beside an event. A gain has a plus; a loss has no sign, as its colour tells it. */
export const eventPnl = (pnl: number) => (pnl >= 0 ? '+' : '') + formatMoney(pnl, { ...COMPACT, sign: 'never' })

/** Finds the hours and minutes in a time that the service wrote. */
export function clock(text?: string | null): string {
  const [, hour, minute] = /(\d{1,2}):(\d{2})/.exec(text ?? '') ?? []
  return hour ? `${Number(hour)}:${minute}` : text || '—'
}

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** Shortens the service's dates: "03/01/2025" becomes "3 Jan". */
export function shortDate(text?: string | null): string {
  const [day = '', month, year] = (text ?? '').split(/[/-]/)
  const name = MONTHS[Number(month) - 1]
  return name && year ? `${day.replace(/^0/, '')} ${name}` : text || '—'
}

export function holdingText(minutes: unknown): string {
  const whole = Math.floor(toNumber(minutes))
  return whole < 60 ? `${whole}m` : `${Math.floor(whole / 60)}h ${whole % 60}m`
}
