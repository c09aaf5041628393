import { ServiceFailure } from '@/shared/answers/failures'
import { costOf, isActive, isPaid } from '@/shared/catalogues/plans'
import { formatNumber, toNumber } from '@/shared/formats/formatters'
import { isUnset } from '@/shared/forms/fields'
import type { Numeric } from '@/types/api'
import type { PlanLimits, SubscriptionPlan } from '@/types/plan'
import type { PlanSettings, PlanUpdate } from '@/types/remote/admin/plans'

/** A plan's values in its form. An emptied number field holds null. */
export interface PlanForm {
  name: string
  cost: Numeric | null
  validityInDays: Numeric | null
  maxBotLimit: Numeric | null
  isLiveAllowed: boolean
  status: boolean
  limit: PlanLimits
}

interface LimitField {
  name: keyof PlanLimits
  label: string
  hint: string
}

/** Fields for the largest value that a plan permits for each bot setting. */
export const LIMIT_FIELDS: readonly LimitField[] = [
  { name: 'allowedLot', label: 'Allowed Lot (per script)', hint: 'Max lots per option script' },
  { name: 'maxOrderExecute', label: 'Max Orders Execute (per script)', hint: 'Max orders per option script' },
  { name: 'maxBudgetForBotAction', label: 'Max Budget (Bot Total)', hint: 'Total budget cap for the bot (₹)' },
  { name: 'maxBudgetPerScript', label: 'Max Budget (per Script)', hint: 'Max budget per option script (₹)' },
  { name: 'minProfitPercentage', label: 'Min Profit Percentage', hint: 'Minimum profit target (%)' },
  { name: 'maxHedge', label: 'Max Hedge (Loss %)', hint: 'Max loss percentage for hedge' },
  { name: 'maxSlipPercentage', label: 'Max Slippage Percentage', hint: 'Max allowed slippage (%)' },
  {
    name: 'safeModeTargetProfit',
    label: 'Safe Mode Target Profit',
    hint: 'Target profit (₹) that triggers safe mode',
  },
  { name: 'maxHoldingTime', label: 'Max Holding Time', hint: 'Max holding time in minutes' },
  { name: 'upperRangeLimit', label: 'Upper Strike Range', hint: 'Upper limit for strike selection range' },
  { name: 'lowerRangeLimit', label: 'Lower Strike Range', hint: 'Lower limit for strike selection range' },
]

/** Fills the form from a plan, or with the usual values of a new one. Limits without a field are kept. */
export const formOf = (plan?: SubscriptionPlan): PlanForm => ({
  name: plan?.name ?? '',
  cost: plan?.cost ?? 0,
  validityInDays: plan ? (plan.validityInDays ?? null) : 30,
  maxBotLimit: plan ? (plan.maxBotLimit ?? null) : 0,
  isLiveAllowed: Boolean(plan?.isLiveAllowed),
  status: plan ? isActive(plan) : true,
  limit: { ...plan?.limit },
})

/** The settings to send for a form. Emptied limits are left out, and `limit` itself where none is left. */
export function settingsOf({ cost, validityInDays, maxBotLimit, limit, ...rest }: PlanForm): PlanSettings {
  const limits = Object.entries(limit).filter(([, most]) => !isUnset(most))
  return {
    ...rest,
    cost: toNumber(cost),
    validityInDays: toNumber(validityInDays),
    maxBotLimit: isUnset(maxBotLimit) ? null : toNumber(maxBotLimit),
    ...(limits.length > 0 && { limit: Object.fromEntries(limits) }),
  }
}

/**
 * Tells whether saving changes the price of a plan that costs something. The service then sells a new plan in its
 * place, so that no present subscriber pays another price.
 */
export const changesPrice = (plan: SubscriptionPlan | undefined, { cost }: PlanForm): plan is SubscriptionPlan =>
  plan !== undefined && isPaid(plan) && !isUnset(cost) && toNumber(cost) !== costOf(plan)

/**
 * The failure to save a plan when another one has already taken its place at a new price. Saving would create a third.
 */
export class ReplacedPlan extends ServiceFailure {
  constructor({ name, replacement_plan }: SubscriptionPlan) {
    const other = replacement_plan?.name ? `"${replacement_plan.name}"` : 'a new plan'
    super(`Nothing was saved: ${other} has taken the place of "${name}" at another price. Edit that one.`, {
      status: 409,
    })
  }
}

export function priceQuestion({ name, subscribers_count }: SubscriptionPlan, { cost }: PlanForm): string {
  return [
    `"${name}" has ${subscribers_count} active subscriber(s).`,
    `A new plan will be created with ₹${formatNumber(cost)}.\nThe current plan will be renamed with a cancellation date (2 months from now) and deactivated.`,
    'A new product will be created on Creem and the old product will be renamed via API.',
    'All subscribers will be notified by email.',
    'Proceed?',
  ].join('\n\n')
}

/** Tells in words what the service has done to save a change. */
export function updateText({ subscribers_notified, creem }: PlanUpdate): string {
  const notified = toNumber(subscribers_notified)
  if (notified <= 0) return 'Plan updated successfully'
  const renamed = creem?.old_product_renamed
    ? 'Old product renamed via API.'
    : 'Old Creem product may need manual rename.'
  const created = `New plan created. Old plan scheduled for cancellation. ${notified} subscriber(s) notified.`
  return creem?.product_id ? `${created} Creem: ${creem.product_id}. ${renamed}` : created
}
