import type { PaymentProviderKey, PlanTerm } from '@/types/billing'
import type { Plan } from '../plans'

interface Length {
  label: string
  duration_value: number
  duration_unit: string
  /** What it costs, in months. */
  months: number
  savings_percent: number
}

const LENGTHS: readonly Length[] = [
  { label: '1 week', duration_value: 1, duration_unit: 'week', months: 0.3, savings_percent: 0 },
  { label: '1 month', duration_value: 1, duration_unit: 'month', months: 1, savings_percent: 0 },
  { label: '3 months', duration_value: 3, duration_unit: 'month', months: 3, savings_percent: 10 },
  { label: '1 year', duration_value: 1, duration_unit: 'year', months: 12, savings_percent: 25 },
]
const MONTHS_FOR_LIFE = 36

/** A plan that is sold by the month is sold for other lengths too. */
export function termsOf({ id, cost, validityInDays, isLiveAllowed }: Plan): PlanTerm[] {
  if (!cost || validityInDays !== 30) return []
  const terms = LENGTHS.map(({ months, ...length }, place) => {
    const price = Math.round(cost * months * (1 - length.savings_percent / 100))
    return { id: id * 100 + place, ...length, cost: price, monthly_equivalent: Math.round(price / months) }
  })
  const forLife = { id: id * 100 + 99, label: 'Lifetime', cost: cost * MONTHS_FOR_LIFE, is_lifetime: true }
  return isLiveAllowed ? [...terms, forLife] : terms
}

const DAYS: Partial<Record<string, number>> = { day: 1, week: 7, month: 30, year: 365 }

/** null: for life. */
export function daysOf({ validityInDays }: Plan, term?: PlanTerm): number | null {
  if (!term) return validityInDays
  if (term.is_lifetime) return null
  return (term.duration_value ?? 0) * (DAYS[term.duration_unit ?? ''] ?? 0)
}

/** Who may take the payment of a plan. */
export const providersOf = ({ cost, isLiveAllowed, validityInDays }: Plan): PaymentProviderKey[] => {
  if (!cost) return []
  if (!isLiveAllowed) return ['upi', 'zelvo']
  return validityInDays === 30 ? ['tagadapay', 'upi', 'zelvo', 'creem'] : ['creem']
}
