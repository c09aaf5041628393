import { toNumber } from '@/shared/formats/formatters'
import { isUnset, type Field, type FieldValues } from '@/shared/forms/fields'
import type { Bot } from '@/types/bot'
import type { PlanLimits } from '@/types/plan'
import { BOT_SETTINGS, numberSetting, type NumberKey } from '../../widgets/settings/catalogue'
import { atLeast, between, planLimitHint, required, withinPlan, type Rule } from '../../widgets/settings/rules'
import { LONGEST_NAME } from '../../widgets/settings/botName'

export interface EditorSection {
  title: string
  fields: Field[]
}

export interface EditorOptions {
  accounts: Field
  markets: Field
  limits: PlanLimits | null
  /** The settings as they were when the editor opened. */
  before: FieldValues
  isAdvanced: boolean
  canGoLive: boolean
}

interface NumberRow {
  key: NumberKey
  label: string
  rule?: Rule
  hint?: string
}

const BUDGET: NumberRow[] = [
  { key: 'maxBudgetForBotAction', label: 'Max Budget (Bot)', rule: atLeast(1000, 'Min 1,000') },
  { key: 'maxBudgetPerScript', label: 'Max Budget (Script)', rule: atLeast(1000, 'Min 1,000') },
  { key: 'minProfitPercentage', label: 'Min Profit %', rule: atLeast(1, 'Min 1%') },
  { key: 'safeModeTargetProfit', label: 'Safe Mode Target', rule: atLeast(0, 'Min 0') },
  { key: 'safeModeTargetLoss', label: 'Safe Mode Loss Target', rule: atLeast(0, 'Min 0') },
  {
    key: 'safeModeSlotCount',
    label: 'Safe Mode Target Slots',
    rule: between(1, 10, 'Between 1 and 10'),
    hint: 'Splits the target into equal slots; weak trades are booked at each slot (1 = off).',
  },
  {
    key: 'softTargetProfitPercentage',
    label: 'Soft Target % of Safe Mode Target',
    rule: between(0, 99, 'Between 0 and 99'),
  },
  { key: 'softTargetHoldMinutes', label: 'Soft Target Hold (min)', rule: between(0, 1440, 'Between 0 and 1440') },
]

const TRADING: NumberRow[] = [
  { key: 'maxOrderExecute', label: 'Max Orders/Script', rule: atLeast(1, 'Min 1') },
  { key: 'allowedLot', label: 'Max Lot/Script', rule: atLeast(1, 'Min 1') },
  { key: 'allowedOpenPosition', label: 'Allowed Open Positions', rule: atLeast(1, 'Min 1') },
  { key: 'maxHedge', label: 'Max Loss %', rule: atLeast(1, 'Min 1%') },
  { key: 'maxSlipPercentage', label: 'Max Slippage %', rule: atLeast(1, 'Min 1%') },
]

const ADVANCED: NumberRow[] = [
  { key: 'upperRangeLimit', label: 'Upper Strike Range' },
  { key: 'lowerRangeLimit', label: 'Lower Strike Range' },
  { key: 'maxHoldingTime', label: 'Max Holding Time (min)' },
]

const NUMBERS = [...BUDGET, ...TRADING, ...ADVANCED]

/**
 * Returns the numbers among a bot's settings. The service may send one as text, which would differ from what is typed.
 */
export function numbersOf(bot: Bot): Partial<Record<NumberKey, number>> {
  const numbers = NUMBERS.map(({ key }) => [key, toNumber(bot[key], NaN)] as const)
  return Object.fromEntries(numbers.filter(([, number]) => !Number.isNaN(number)))
}

const isEmptied = (key: NumberKey, form: FieldValues, before: FieldValues) =>
  isUnset(form[key]) && !isUnset(before[key])

/**
 * Finds the label of the first field whose number holds a save back: it was emptied, or its text is no number. A number
 * that the bot has never had may stay empty.
 */
export function missingNumber(form: FieldValues, before: FieldValues): string | undefined {
  return NUMBERS.find(({ key }) => Number.isNaN(form[key]) || isEmptied(key, form, before))?.label
}

const maxName: Rule = (value) => String(value ?? '').length <= LONGEST_NAME || `Max ${LONGEST_NAME} chars`

/** Makes the sections of the editor, with a field for every setting of a bot. */
export function editorSections(options: EditorOptions): EditorSection[] {
  const { accounts, markets, limits, before, isAdvanced, canGoLive } = options
  const rulesOf = ({ key, rule }: NumberRow): Rule[] => {
    const rules: Rule[] = []
    if (!isUnset(before[key])) rules.push(required)
    if (rule) rules.push(rule)
    rules.push(withinPlan(key, limits))
    return rules
  }
  const number = (row: NumberRow): Field => ({
    name: row.key,
    label: row.label,
    kind: 'number',
    prefix: numberSetting(row.key).prefix,
    suffix: numberSetting(row.key).suffix,
    hint: row.hint ?? planLimitHint(row.key, limits),
    rules: rulesOf(row),
  })
  const flag = (name: string, label: string, disable = false): Field => ({ name, label, kind: 'switch', disable })

  const behavior = [
    flag('hasPauseNewLotAdd', 'Allow New Trades'),
    flag('isLive', 'Live Trading', !canGoLive),
    flag('manualTradeOn', 'Manual Trading'),
  ]
  if (isAdvanced) behavior.push(flag('offWithMarket', 'Auto-off with Market'))
  behavior.push(flag('status', 'Bot Active'))

  const sections: EditorSection[] = [
    {
      title: 'Basic Information',
      fields: [{ name: 'name', label: 'Bot Name', max: LONGEST_NAME, rules: [required, maxName] }, accounts, markets],
    },
    { title: 'Budget & Profit Settings', fields: BUDGET.map(number) },
    { title: 'Trading Limits', fields: TRADING.map(number) },
  ]
  if (isAdvanced) {
    const { options: riskLevels } = BOT_SETTINGS.riskLevel
    const riskLevel: Field = { name: 'riskLevel', label: 'Risk Level', options: riskLevels, clearable: true }
    sections.push({ title: 'Advanced Settings', fields: [...ADVANCED.map(number), riskLevel] })
  }
  sections.push({ title: 'Bot Behavior', fields: behavior })
  return sections
}
