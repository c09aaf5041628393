import { formatNumber, toNumber } from '@/shared/formats/formatters'
import type { Numeric } from '@/types/api'
import type { PlanLimits } from '@/types/plan'
import { isNumberKey, numberSetting, type NumberKey, type SettingValues } from './catalogue'
import { settingGroup, type GroupName } from './groups'

interface Fault {
  /** Shown at the field. */
  rule: string
  /** Why the bot can't be saved like this. A fault without this text only marks the field. */
  blocks?: string
}

/**
 * Tells whether a field holds a number. It holds null while it is empty, and NaN while its text is no number, as "50-".
 */
export const isEntered = (value: number | null): value is number => value !== null && !Number.isNaN(value)

/** Finds what is wrong with a number, apart from the plan's maximum. */
export function faultOf(key: NumberKey, values: SettingValues): Fault | null {
  const { min = -Infinity, max = Infinity, above = -Infinity, within, ...setting } = numberSetting(key)
  const value = values[key]
  // The service would put a number of its own in the place of a missing one.
  if (!isEntered(value)) {
    return { rule: setting.required ?? setting.rule, blocks: setting.blocks ?? `${setting.label} needs a number.` }
  }
  if (!(value >= min && value <= max && value > above)) return setting
  return within && value > (values[within.key] ?? Infinity) ? within : null
}

/** Returns the plan's maximum for a setting, which may be 0; null when there is none. */
export function planMaximum(key: NumberKey, limits: PlanLimits | null): number | null {
  const held: Partial<Record<string, Numeric | null>> = limits ?? {}
  const max = toNumber(held[key], NaN)
  return Number.isNaN(max) || !numberSetting(key).inPlan ? null : max
}

/** Says that a value is beyond the plan; null when the plan allows it. */
export function planFault(key: NumberKey, value: unknown, limits: PlanLimits | null): string | null {
  const max = planMaximum(key, limits)
  return max !== null && toNumber(value) > max ? `Max ${max} for your plan` : null
}

export function planHint(key: NumberKey, limits: PlanLimits | null): string {
  const max = planMaximum(key, limits)
  return max === null ? '' : `Plan limit: ${numberSetting(key).inPlan?.replace('{max}', formatNumber(max))}`
}

const numbersIn = (groups: readonly GroupName[]) =>
  groups.flatMap((group) => settingGroup(group).keys.filter(isNumberKey))

/** Says why a bot can't be saved with the settings of these groups: the first reason, or an empty text. */
export function blockedBy(groups: readonly GroupName[], values: SettingValues): string {
  for (const key of numbersIn(groups)) {
    const reason = faultOf(key, values)?.blocks
    if (reason) return reason
  }
  return ''
}

export const exceedsPlan = (groups: readonly GroupName[], values: SettingValues, limits: PlanLimits | null) =>
  numbersIn(groups).some((key) => planFault(key, values[key], limits) !== null)
