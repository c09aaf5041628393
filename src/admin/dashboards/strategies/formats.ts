import { compactSteps, formatMoney, formatNumber, shortNumber, toNumber } from '@/shared/formats/formatters'
import { gradeOf, type Tone } from '@/shared/formats/tones'

const LAKHS = compactSteps({ Cr: 2, L: 2 })

/** Writes an amount as "-₹1.20L" or "₹12,345.5". */
export const formatRupeesCompact = (value: unknown) => formatMoney(toNumber(value), { steps: LAKHS, decimals: [0, 2] })

/** Writes a count as "1.2L", "12.3K" or "940". */
export function formatCompactCount(value: unknown): string {
  const count = toNumber(value)
  if (count >= 1000) return shortNumber(count)
  return formatNumber(count, { decimals: Number.isInteger(count) ? 0 : 2 })
}

/** Writes a number exactly as the service has rounded it, and a missing one as 0. */
export const asSent = (value: unknown) => String(value ?? 0)
export const percent = (value: unknown) => `${asSent(value)}%`

export const winTone = (rate: unknown) =>
  gradeOf<Tone>(toNumber(rate), [
    [60, 'profit'],
    [40, 'warn'],
    [-Infinity, 'loss'],
  ])
