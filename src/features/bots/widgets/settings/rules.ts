import { formatNumber, toNumber } from '@/shared/formats/formatters'
import type { PlanLimits } from '@/types/plan'
import type { NumberKey } from './catalogue'
import { planMaximum } from './checks'

/** Returns what is wrong with a field's value, or `true`, as the kit's fields expect it. */
export type Rule = (value: unknown) => string | true

export const required: Rule = (value) => (value !== null && value !== undefined && value !== '') || 'Required'

/** An emptied field counts as 0. */
export const between =
  (least: number, most: number, text: string): Rule =>
  (value) =>
    (toNumber(value) >= least && toNumber(value) <= most) || text

export const atLeast = (least: number, text: string): Rule => between(least, Infinity, text)

export const wholeAboveZero =
  (text: string): Rule =>
  (value) =>
    (Number.isInteger(toNumber(value, NaN)) && toNumber(value) > 0) || text

export const withinPlan =
  (key: NumberKey, limits: PlanLimits | null): Rule =>
  (value) => {
    const max = planMaximum(key, limits)
    return max === null || toNumber(value) <= max || `Max ${max}`
  }

const HINTS: Partial<Record<NumberKey, string>> = {
  allowedLot: 'Max Lot/Script: {max}',
  maxOrderExecute: 'Max Orders/Script: {max}',
  maxBudgetForBotAction: 'Max Budget (Bot): ₹{max}',
  maxBudgetPerScript: 'Max Budget (Script): ₹{max}',
  minProfitPercentage: 'Max Profit %: {max}%',
  maxHedge: 'Max Loss %: {max}%',
  maxSlipPercentage: 'Max Slippage %: {max}%',
  safeModeTargetProfit: 'Safe Mode Target: ₹{max}',
  maxHoldingTime: 'Max Holding Time: {max} min',
  upperRangeLimit: 'Upper Strike Range: {max}',
  lowerRangeLimit: 'Lower Strike Range: {max}',
}

/** Writes the plan's maximum, for the hint below a setting's field. */
export function planLimitHint(key: NumberKey, limits: PlanLimits | null): string | undefined {
  const max = planMaximum(key, limits)
  if (max === null) return undefined
  return HINTS[key]?.replace('{max}', formatNumber(max)) ?? `Limit: ${max}`
}
