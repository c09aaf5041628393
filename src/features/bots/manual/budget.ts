import { formatMoney, formatNumber, toNumber } from '@/shared/formats/formatters'

/** In rupees, as all amounts here. */
export interface Budget {
  total: number
  /** The most that one trade may cost. */
  script: number
  /** Held in the bot's open trades. */
  invested: number
}

/** Rounds an amount to the paisa, so that a trade may use up a budget exactly. */
const exact = (amount: number) => Math.round(amount * 100) / 100

export function estimateOf(unitCost: unknown, quantity: number | null, { total, invested }: Budget) {
  const cost = exact(toNumber(unitCost) * (quantity ?? 0))
  const remaining = exact(total - invested)
  return { cost, remaining, afterTrade: exact(remaining - cost) }
}

const bare = (amount: number) => formatNumber(amount, { decimals: 2, sign: 'never' })

export interface Breach {
  /** Shown beside the cost. */
  warning: string
  /** Shown when the order is sent all the same. */
  refusal: string
}

/** Finds the first limit that a trade would break. */
export function breachOf(estimate: ReturnType<typeof estimateOf>, { total, script }: Budget): Breach | undefined {
  const { cost, afterTrade } = estimate
  if (cost > script)
    return {
      warning: `Exceeds script budget (₹${bare(script)})`,
      refusal: `Trade cost (₹${bare(cost)}) exceeds script budget (₹${bare(script)}). Cannot open trade.`,
    }
  if (cost > total)
    return {
      warning: `Exceeds total budget (₹${bare(total)})`,
      refusal: `Trade cost (₹${bare(cost)}) exceeds total bot budget (₹${bare(total)}). Cannot open trade.`,
    }
  if (afterTrade < 0)
    return {
      warning: 'Insufficient remaining budget',
      refusal: 'Insufficient budget. Remaining budget after trade would be negative. Cannot open trade.',
    }
  return undefined
}

export const amount = (value: unknown) => formatMoney(toNumber(value), { sign: 'never' })
export const signedAmount = (value: unknown) => formatMoney(toNumber(value), { sign: 'always' })
