import { formatPercent, money, toNumber } from '@/shared/formats/formatters'
import { recordsOf } from '@/shared/answers/rows'
import { costOf, isActive, isPaid } from '@/shared/catalogues/plans'
import type { PendingPlanRequest, PlanCatalogue, PlanOnOffer } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'

export type DisplayCurrency = 'INR' | 'USD'

/** How prices are shown. They are paid in rupees all the same, unless the provider says otherwise. */
export interface Pricing {
  currency: DisplayCurrency
  /** Rupees per US dollar. */
  rate: number
}

const USUAL_RATE = 83

const readPlan = ({ terms, payment_providers, ...plan }: PlanOnOffer): PlanOnOffer => ({
  ...plan,
  terms: terms && recordsOf(terms),
  payment_providers: payment_providers && recordsOf(payment_providers),
})

/** Reads an answer that holds either the whole catalogue or only the list of plans. */
export function catalogueIn(data: PlanCatalogue | PlanOnOffer[] | null | undefined): PlanCatalogue {
  if (!data) return { plans: [] }
  if (Array.isArray(data)) return { plans: recordsOf(data).map(readPlan) }
  if (!Array.isArray(data.plans)) throw new Error('The answer holds no plans')
  return { ...data, plans: recordsOf(data.plans).map(readPlan) }
}

export const rateIn = (catalogue: PlanCatalogue | null): number =>
  toNumber(catalogue?.display_pricing?.usd_inr_rate) || USUAL_RATE

function defaultTerm({ terms }: PlanOnOffer): PlanTerm | undefined {
  const renewed = terms?.filter((term) => !term.is_lifetime) ?? []
  const isMonth = ({ duration_unit, duration_value }: PlanTerm) =>
    duration_unit === 'month' && toNumber(duration_value) === 1
  return renewed.find(isMonth) ?? renewed[0] ?? terms?.[0]
}

export const termOf = (plan: PlanOnOffer, chosen?: number): PlanTerm | undefined =>
  plan.terms?.find(({ id }) => id === chosen) ?? defaultTerm(plan)

export const priceOf = (plan: PlanOnOffer, term?: PlanTerm): number => toNumber(term?.cost ?? plan.cost)

export function periodOf({ validityInDays }: PlanOnOffer, term?: PlanTerm): string {
  return term?.label ?? (validityInDays ? `${validityInDays} days` : 'period')
}

const DOLLARS = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD', maximumFractionDigits: 0 })

/** Writes an amount in whole rupees, or in the dollars that it is worth. */
export const displayPrice = (rupees: number, { currency, rate }: Pricing): string =>
  currency === 'INR' ? money.whole(rupees) : DOLLARS.format(rupees / rate)

/** The user's plan and its end in one text, for comparisons: every payment that arrives changes it. */
export const planHeld = (catalogue: PlanCatalogue | null): string =>
  `${catalogue?.currentPlan?.id} ${catalogue?.subscription?.expires_at}`

/**
 * Finds the payment that the user claims to have made and that staff have yet to confirm. A request that names no
 * payment is only a wish for a plan.
 */
export function claimIn(catalogue?: PlanCatalogue | null): PendingPlanRequest | null {
  const request = catalogue?.pending_request
  return request?.payment_method || request?.payment_reference ? request : null
}

/** The plans that get a card. The table below the cards compares all of them. */
export const visiblePlans = (plans: readonly PlanOnOffer[]) =>
  plans.filter((plan) => isActive(plan) && costOf(plan) >= 0)

/** Finds the plan to recommend: the middle one of the paid plans. */
export function featuredPlan(plans: readonly PlanOnOffer[]): PlanOnOffer | undefined {
  const paid = visiblePlans(plans).filter(isPaid)
  return paid[Math.floor(paid.length / 2)]
}

const UNITS: Partial<Record<string, string>> = { day: 'D', week: 'W', month: 'M', year: 'Y' }

export function shortLabel({ is_lifetime, duration_unit = '', duration_value, label }: PlanTerm): string {
  if (is_lifetime) return 'Life'
  const unit = UNITS[duration_unit]
  return unit ? `${duration_value || ''}${unit}` : label
}

/** How much cheaper a term is than paying by the month, as "25%"; empty if it saves nothing. */
export const savingsOf = ({ savings_percent }: PlanTerm): string =>
  toNumber(savings_percent) > 0 ? formatPercent(savings_percent, { decimals: [0, 2] }) : ''

export function spokenLabel(plan: PlanOnOffer, term: PlanTerm, pricing: Pricing): string {
  const savings = savingsOf(term)
  const saved = savings && `, ${savings} off the monthly rate`
  return `Pay ${displayPrice(priceOf(plan, term), pricing)} for ${term.label}${saved}`
}
