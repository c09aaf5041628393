import { formatNumber } from '@/shared/formats/formatters'

const SYMBOLS: Partial<Record<string, string>> = { EUR: '€', USD: '$', INR: '₹' }

export const currencySymbol = (code: string) => SYMBOLS[code.toUpperCase()]

/** Writes revenue in the currency that the service names. Without a known symbol, the number stands alone. */
export const revenueAmount = (value: unknown, currency: string) =>
  (currencySymbol(currency) ?? '') + formatNumber(value, { decimals: 2, missing: '0.00' })
