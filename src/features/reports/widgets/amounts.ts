import { compactSteps, formatMoney, toNumber } from '@/shared/formats/formatters'

const LAKHS = compactSteps({ L: 2, K: 2 })

/** Writes an amount as ₹-2.50K. */
export const shortMoney = (value: unknown) => formatMoney(toNumber(value), { steps: LAKHS, minusPlace: 'after' })

/** Writes an amount as +₹2.50K, with a plus at zero too. */
export const signedMoney = (value: unknown) =>
  formatMoney(toNumber(value), { steps: LAKHS, minusPlace: 'after', sign: 'always' })
