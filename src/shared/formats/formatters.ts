/**
 * Reads a number leniently: the service sends numbers and texts, some with grouping commas or a unit behind. What can't
 * be read is the fallback.
 */
export function toNumber(value: unknown, fallback = 0): number {
  const number = typeof value === 'string' ? parseFloat(value.replaceAll(',', '')) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : fallback
}

/**
 * The percentage that `part` is of `whole`; 0 if `whole` is 0. The part is multiplied first: 23 of 40 is exactly 57.5
 * then, and 57.49999999999999 otherwise, which rounds the wrong way.
 */
export function percentOf(part: unknown, whole: unknown): number {
  const all = toNumber(whole)
  return all > 0 ? (toNumber(part) * 100) / all : 0
}

/** Amounts of at least `from` are divided by `from` and written with `decimals` and `unit`. */
interface CompactStep {
  from: number
  unit: string
  decimals: number
}

const UNITS = [
  ['Cr', 10_000_000],
  ['L', 100_000],
  ['K', 1_000],
  ['k', 1_000],
] as const

/** `compactSteps({ Cr: 2, L: 2, K: 1 })` writes crores, lakhs and thousands, each with its decimals. */
export function compactSteps(decimals: Partial<Record<(typeof UNITS)[number][0], number>>): CompactStep[] {
  return UNITS.flatMap(([unit, from]) => {
    const places = decimals[unit]
    return places === undefined ? [] : [{ from, unit, decimals: places }]
  })
}

export interface AmountOptions {
  /** An exact number of decimals, or the least and the most. */
  decimals?: number | [min: number, max: number]
  /** `always` writes a plus at zero too, `aboveZero` only above zero. */
  sign?: 'minus' | 'never' | 'always' | 'aboveZero'
  /** Where the minus stands beside "₹". A plus always stands before. */
  minusPlace?: 'before' | 'after'
  minus?: '-' | '−'
  steps?: CompactStep[]
  /** Written for a value that is absent or no number. */
  missing?: string
}

const written = new Map<string, Intl.NumberFormat>()

function writtenByBrowser(value: number, min: number, max: number): string {
  const key = `${min}-${max}`
  let format = written.get(key)
  if (!format) {
    format = new Intl.NumberFormat('en-IN', { minimumFractionDigits: min, maximumFractionDigits: max })
    written.set(key, format)
  }
  return format.format(value)
}

/**
 * Writes a positive amount as the browser's `Intl` would, rounded by the digits that people see. On a slow phone `Intl`
 * takes a tenth of a second for its first number, and the day's result would wait for it: only extreme amounts are left
 * to it.
 */
function grouped(value: number, decimals: number | [number, number]): string {
  const [min, max] = typeof decimals === 'number' ? [decimals, decimals] : decimals
  const text = String(value)
  const [whole = '', fraction = ''] = text.split('.')
  const cut = Number(whole + fraction.slice(0, max).padEnd(max, '0'))
  const units = Number(fraction[max] ?? 0) < 5 ? cut : cut + 1
  if (text.includes('e') || !Number.isSafeInteger(units)) return writtenByBrowser(value, min, max)
  const digits = String(units).padStart(max + 1, '0')
  const point = digits.length - max
  const kept = digits.slice(point, point + min) + digits.slice(point + min).replace(/0+$/, '')
  return digits.slice(0, point).replace(/\B(?=(\d\d)+\d$)/g, ',') + (kept && `.${kept}`)
}

function formatAmount(value: unknown, currency: string, unit: string, options: AmountOptions): string {
  const { decimals = 2, sign = 'minus', minusPlace = 'before', minus = '-', steps = [], missing = '—' } = options
  const amount = toNumber(value, NaN)
  if (Number.isNaN(amount)) return missing
  const size = Math.abs(amount)
  const step = steps.find(({ from }) => size >= from)
  const digits = step ? grouped(size / step.from, step.decimals) + step.unit : grouped(size, decimals)
  // An amount that rounds to zero has no sign.
  const shown = /[1-9]/.test(digits) ? amount : 0
  if (shown < 0 && sign !== 'never') {
    return (minusPlace === 'before' ? minus + currency : currency + minus) + digits + unit
  }
  const plus = (sign === 'always' && shown >= 0) || (sign === 'aboveZero' && shown > 0) ? '+' : ''
  return plus + currency + digits + unit
}

/** Rupees with Indian digit grouping. */
export const formatMoney = (value: unknown, options: AmountOptions = {}) => formatAmount(value, '₹', '', options)

export const formatNumber = (value: unknown, options: AmountOptions = {}) =>
  formatAmount(value, '', '', { decimals: [0, 2], ...options })

export const formatPercent = (value: unknown, options: AmountOptions = {}) => formatAmount(value, '', '%', options)

/** The minus stands behind the rupee sign; a missing amount counts as zero. */
export const formatRupee = (value: unknown) => formatMoney(toNumber(value), { minusPlace: 'after' })

const COMPACT = compactSteps({ Cr: 2, L: 2, K: 1 })
const SHORT = compactSteps({ Cr: 1, L: 1, K: 1 })
const SHORT_TO_LAKH = compactSteps({ L: 1, K: 1 })

/** Ways to write rupees that screens share. Each can serve as the `format` of a column or a chart. */
export const money = {
  exact: (value: unknown) => formatMoney(value),
  /** With at most two decimals and the minus behind the rupee sign. A missing amount is zero. */
  plain: (value: unknown) => formatMoney(toNumber(value), { decimals: [0, 2], minusPlace: 'after' }),
  /**
   * For wallets and payments. Only a number counts: any other value, even a number sent as text, is written as zero.
   */
  wallet: (value: unknown) => formatRupee(typeof value === 'number' ? value : 0),
  whole: (value: unknown) => formatMoney(value, { decimals: 0 }),
  signed: (value: unknown) => formatMoney(value, { sign: 'always', minus: '−' }),
  /** +₹1,250, −₹235. From here to `wholeAfter`, a missing amount is zero. */
  signedWhole: (value: unknown) => formatMoney(toNumber(value), { decimals: 0, sign: 'always', minus: '−' }),
  /** +₹1,250, −₹234.568 */
  signedFine: (value: unknown) => formatMoney(toNumber(value), { decimals: [0, 3], sign: 'always', minus: '−' }),
  /** ₹1,250, ₹-235 */
  wholeAfter: (value: unknown) => formatMoney(toNumber(value), { decimals: 0, minusPlace: 'after' }),
  compact: (value: unknown) => formatMoney(value, { steps: COMPACT, decimals: 0 }),
  signedCompact: (value: unknown) => formatMoney(value, { steps: COMPACT, decimals: 0, sign: 'aboveZero' }),
  /** ₹2.5K, -₹1.2L, ₹3.4Cr */
  short: (value: unknown) => formatMoney(value, { steps: SHORT, decimals: 0 }),
}

/** Counts and amounts without a sign, for places where a colour tells it. A missing value is zero. */
export const magnitude = {
  whole: (value: unknown) => formatNumber(toNumber(value), { decimals: 0, sign: 'never' }),
  fine: (value: unknown) => formatNumber(toNumber(value), { decimals: [0, 3], sign: 'never' }),
  /** 2.5K, 1.2L, 3.4Cr */
  short: (value: unknown) => formatNumber(toNumber(value), { steps: SHORT, decimals: 0, sign: 'never' }),
  /** 2.5K, 1.2L, 340.0L */
  shortToLakh: (value: unknown) => formatNumber(toNumber(value), { steps: SHORT_TO_LAKH, decimals: 0, sign: 'never' }),
}

/** 2.5K, -1.2L. A missing value is zero. */
export const shortNumber = (value: unknown) => formatNumber(toNumber(value), { steps: SHORT, decimals: 0 })

const COUNT_STEPS = [
  [1_000_000, 'M'],
  [1_000, 'K'],
] as const

/** 999, 1.5K, 2.3M: for counts of visitors, who come from all over the world. A missing count is zero. */
export function shortCount(value: unknown): string {
  const count = toNumber(value)
  const step = COUNT_STEPS.find(([from]) => count >= from)
  return step ? (count / step[0]).toFixed(1) + step[1] : formatNumber(count)
}

/** 55.3%. A missing rate is 0.0%. */
export const formatRate = (value: unknown) => formatPercent(toNumber(value), { decimals: 1 })
