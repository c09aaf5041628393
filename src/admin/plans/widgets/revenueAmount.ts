import { formatNumber } from '@/shared/formats/formatters'

const SYMBOLS: Partial<Record<string, string>> = { EUR: '€', USD: '$', INR: '₹' }

export const currencySymbol = (code: string) => SYMBOLS[code.toUpperCase()]

/** Revenue is counted in the currency that the service names; one without a symbol here stands without any. */
export const revenueAmount = (value: unknown, currency: string) =>
  (currencySymbol(currency) ?? '') + formatNumber(value, { decimals: 2, missing: '0.00' })
