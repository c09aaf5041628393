import {
  BOT_SETTINGS,
  defaultSettings,
  isNumberKey,
  isSwitchKey,
  numberSetting,
  switchSetting,
  type SettingKey,
} from '@/features/bots/widgets/settings/catalogue'
import { toNumber } from '@/shared/formats/formatters'
import { isUnset, type Field, type FieldValues } from '@/shared/forms/fields'
import type { InvestmentAdminAccount, NewInvestmentPlan } from '@/types/investment'
import type { MarketType } from '@/types/market'
import { accountOptions } from '../accountName'

type Labelled = readonly [name: SettingKey, label: string]

/** Settings of the plan's bots with the labels of this form. They are sent in this order. */
const PARAMETERS: readonly Labelled[] = [
  ['allowedLot', 'Allowed Lot *'],
  ['minProfitPercentage', 'Min Profit %'],
  ['maxOrderExecute', 'Max Order Execute'],
  ['maxBudgetPerScript', 'Max Budget Per Script (₹) *'],
  ['maxHedge', 'Max Hedge %'],
  ['maxSlipPercentage', 'Max Slippage %'],
  ['maxHoldingTime', 'Max Holding Time (mins)'],
  ['upperRangeLimit', 'Upper Range Limit'],
  ['lowerRangeLimit', 'Lower Range Limit'],
]
const RISK: readonly Labelled[] = [
  ['riskLevel', 'Risk Level'],
  ['safeModeTargetProfit', 'Safe Mode Target Profit'],
  ['flatTargetProfit', 'Flat Target Profit'],
  ['exitIfLossInLast', 'Exit If Loss In Last'],
  ['checkTimeForExit', 'Check Time For Exit (mins)'],
]
const SWITCHES: readonly Labelled[] = [
  ['offWithMarket', 'Turn Off With Market'],
  ['hasPauseNewLotAdd', 'Pause New Lot Add'],
  ['isAutoSafeModeOn', 'Auto Safe Mode'],
  ['carryForwardTrade', 'Carry Forward Trades'],
  ['autoScriptBudget', 'Auto Script Budget'],
  ['isSellOn', 'Sell Trades Allowed'],
  ['isBuyOn', 'Buy Trades Allowed'],
  ['manualTradeOn', 'Manual Trade'],
]
const SETTINGS = [...PARAMETERS, ...RISK, ...SWITCHES].map(([name]) => name)

export function emptyPlan(): FieldValues {
  const usual = defaultSettings()
  return {
    name: '',
    description: '',
    is_paper: false,
    total_budget: 30_000,
    seat_count: 6,
    investment_admin_account_id: null,
    bot_name: '',
    enableMarkets: [],
    ...Object.fromEntries(SETTINGS.map((name) => [name, usual[name]])),
    maxOrderExecute: 10,
    maxBudgetPerScript: 5_000,
    offWithMarket: true,
  }
}

const textOf = (value: unknown) => String(value ?? '')
const isWritten = (value: unknown) => textOf(value).trim() !== ''
const isAboveZero = (value: unknown) => toNumber(value) > 0
const isChosen = (value: unknown) => !isUnset(value)

/** The fields that a plan can't do without, each with the message shown while it is missing. */
const NEEDED: Partial<Record<string, { isGiven: (value: unknown) => boolean; message: string }>> = {
  name: { isGiven: isWritten, message: 'Plan name is required' },
  total_budget: { isGiven: isAboveZero, message: 'Budget must be greater than 0' },
  seat_count: { isGiven: isAboveZero, message: 'Seat count must be greater than 0' },
  investment_admin_account_id: { isGiven: isChosen, message: 'Admin account is required' },
  bot_name: { isGiven: isWritten, message: 'Bot name is required' },
  enableMarkets: { isGiven: isChosen, message: 'Select at least one market' },
  allowedLot: { isGiven: isAboveZero, message: 'Required' },
  maxBudgetPerScript: { isGiven: isAboveZero, message: 'Required' },
}

export const isComplete = (form: FieldValues) =>
  Object.entries(NEEDED).every(([name, needed]) => needed?.isGiven(form[name]))

function withNeed(field: Field): Field {
  const needed = NEEDED[field.name]
  if (!needed) return field
  const { isGiven, message } = needed
  return { ...field, rules: [(value: unknown) => isGiven(value) || message, ...(field.rules ?? [])] }
}
const section = (...fields: Field[]) => fields.map(withNeed)

/**
 * Gives a field the bounds of the bot setting behind it. The budget per script may be smaller than on a user's own bot,
 * since it is a share of the pool's.
 */
function bounded(field: Field, name: SettingKey): Field {
  if (!isNumberKey(name)) return field
  const { min = -Infinity, max = Infinity } = name === 'maxBudgetPerScript' ? { min: 1 } : numberSetting(name)
  const text = max === Infinity ? `Must be ${min} or more` : `Must be between ${min} and ${max}`
  const isWithin = (value: unknown) => isUnset(value) || (toNumber(value) >= min && toNumber(value) <= max) || text
  return { ...field, min, max, rules: [isWithin] }
}

function settingField([name, label]: Labelled, form: FieldValues): Field {
  if (isSwitchKey(name)) {
    return { name, label, kind: 'switch', hint: switchSetting(name).captions?.[form[name] ? 'on' : 'off'] }
  }
  if (!isNumberKey(name)) return { name, label, options: BOT_SETTINGS[name].options, clearable: true }
  return { name, label, kind: 'number', hint: numberSetting(name).hint }
}

/** The form's fields by section. */
export const fieldsFor = (
  form: FieldValues,
  accounts: readonly InvestmentAdminAccount[],
  markets: readonly MarketType[],
) => ({
  details: section(
    { name: 'name', label: 'Plan Name *' },
    { name: 'description', label: 'Description', kind: 'textarea' },
    { name: 'is_paper', label: 'Paper Trading Plan (simulated, no real money)', kind: 'switch' },
  ),
  budget: section(
    { name: 'total_budget', label: 'Bot Budget (₹) *', kind: 'number', min: 1 },
    { name: 'seat_count', label: 'Seat Count *', kind: 'number', min: 1 },
  ),
  account: section({
    name: 'investment_admin_account_id',
    label: 'Admin Account *',
    options: accountOptions(accounts),
  }),
  bot: section(
    { name: 'bot_name', label: 'Bot Name *' },
    {
      name: 'enableMarkets',
      label: 'Bot Type / Markets',
      options: markets.map(({ key, name }) => ({ label: name, value: key })),
      multiple: true,
      chips: true,
    },
  ),
  parameters: PARAMETERS.map(([name, label]) => withNeed(bounded(settingField([name, label], form), name))),
  risk: RISK.map((setting) => settingField(setting, form)),
  switches: SWITCHES.map((setting) => settingField(setting, form)),
})

/** The price of a seat in rupees: an even share of the budget, or 0 without seats. */
export function seatCost({ total_budget, seat_count }: FieldValues): number {
  const seats = toNumber(seat_count)
  return seats > 0 ? toNumber(total_budget) / seats : 0
}

/** The plan to send for a filled form. An emptied number is sent as an empty text. */
export function planIn(form: FieldValues): NewInvestmentPlan {
  const markets = Array.isArray(form.enableMarkets) ? form.enableMarkets : []
  const settings = SETTINGS.map((name) => [name, isNumberKey(name) ? (form[name] ?? '') : form[name]])
  return {
    name: textOf(form.name),
    description: textOf(form.description),
    is_paper: form.is_paper === true,
    seat_count: toNumber(form.seat_count),
    seat_cost: seatCost(form),
    investment_admin_account_id: toNumber(form.investment_admin_account_id),
    bot_config: { name: textOf(form.bot_name), enableMarkets: markets.join(','), ...Object.fromEntries(settings) },
  }
}
