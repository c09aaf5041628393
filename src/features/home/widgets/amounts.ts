import { compactSteps, formatMoney, formatNumber, toNumber } from '@/shared/formats/formatters'

const LAKHS = compactSteps({ L: 2, K: 2 })
const THOUSANDS = compactSteps({ K: 2 })

/** Writes "-₹2.50L", for tiles. A missing amount counts as 0. */
export const tileMoney = (value: unknown) => formatMoney(toNumber(value), { steps: LAKHS })

/** Writes "₹-2.35K", along a chart and in its tooltips. */
export const chartMoney = (value: unknown) => formatMoney(value, { steps: LAKHS, minusPlace: 'after', missing: '₹0' })

/** Writes "+₹1.00K", beside a chart's title. */
export const chartTotal = (value: unknown) =>
  formatMoney(toNumber(value), { steps: LAKHS, minusPlace: 'after', sign: 'always' })

/** Writes "-2.35K", on a bar or a point, where there is little room. */
export const pointLabel = (value: unknown) => formatNumber(value, { steps: THOUSANDS, decimals: 2, missing: '' })
