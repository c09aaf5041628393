import type { PaymentProviderKey } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'
import type { Plan } from '../plans'

export const RUPEES_PER_DOLLAR = 83.5

const DAYS: Partial<Record<string, number>> = { month: 30, year: 365 }

/** How many days a payment pays for; null for a plan without an end. */
export function daysOf({ validityInDays }: Plan, term?: PlanTerm): number | null {
  if (!term) return validityInDays
  if (term.is_lifetime) return null
  return (term.duration_value ?? 0) * (DAYS[term.duration_unit ?? ''] ?? 0)
}

/** The providers that may take the payment for a plan. */
export function providersOf({ cost, isLiveAllowed, validityInDays }: Plan): PaymentProviderKey[] {
  if (!cost) return []
  if (!isLiveAllowed) return ['upi', 'zelvo']
  return validityInDays === 30 ? ['tagadapay', 'upi', 'zelvo', 'creem'] : ['creem']
}
