/** A setting that is a number: its bounds, and the texts for a value beyond them. */
interface NumberSetting {
  kind: 'number'
  label: string
  default: number
  prefix?: '₹'
  suffix?: '%' | 'min'
  min?: number
  max?: number
  /** The value has to be greater than this. */
  above?: number
  hint: string
  /** Shown at the field while its value is out of bounds. */
  rule: string
  /** Shown in place of `rule` while the field is empty. */
  required?: string
  /** Says why the bot can't be saved with a value out of bounds. Without it such a value only marks the field. */
  blocks?: string
  /** Another setting that this one may not exceed. */
  within?: { key: 'maxBudgetForBotAction'; rule: string; blocks: string }
  /** How the plan's maximum is written. Plans limit only the settings that have this text. */
  inPlan?: string
}

interface SwitchSetting {
  kind: 'switch'
  label: string
  default: boolean
  /** What the switch does in either position. */
  captions?: { on: string; off: string }
  /** Screen readers say this in place of the label. */
  names?: { on: string; off: string }
}

interface ChoiceSetting {
  kind: 'choice'
  label: string
  default: null
  hint: string
  options: readonly { label: string; value: string }[]
}

/** A setting that tells who a bot is or where it trades. Each form makes the field for it in its own way. */
interface IdentitySetting {
  kind: 'identity'
  label: string
}

const always = (name: string) => ({ on: name, off: name })

/**
 * Everything that a person can set on a bot, in the order in which it travels. Forms and their checks read it, and the
 * list of changes knows the switches from here. Reviews, the bot's page and the list of changes have labels of their own.
 */
export const BOT_SETTINGS = {
  name: { kind: 'identity', label: 'Bot name' },
  demate_accounts_model_id: { kind: 'identity', label: 'Trading account' },
  botTypeKey: { kind: 'identity', label: 'Primary market' },
  enableMarkets: { kind: 'identity', label: 'Markets to trade' },
  minProfitPercentage: {
    kind: 'number',
    label: 'Book profit at',
    default: 18,
    suffix: '%',
    min: 1,
    max: 100,
    hint: 'Profit % that closes the trade.',
    rule: 'Required, 1 – 100',
    blocks: 'Book profit must be between 1% and 100%.',
    inPlan: 'max {max}%',
  },
  maxHedge: {
    kind: 'number',
    label: 'Stop loss at',
    default: 8,
    suffix: '%',
    min: 1,
    max: 100,
    hint: 'Loss % that closes the trade.',
    rule: 'Required, 1 – 100',
    blocks: 'Stop loss must be between 1% and 100%.',
    inPlan: 'max {max}%',
  },
  allowedLot: {
    kind: 'number',
    label: 'Lots per trade',
    default: 1,
    min: 1,
    max: 10,
    hint: 'Lot size allowed per script.',
    rule: 'Required, 1 – 10',
    blocks: 'Lots per trade must be between 1 and 10.',
    inPlan: 'max {max} lot(s)',
  },
  maxOrderExecute: {
    kind: 'number',
    label: 'Max orders per script',
    default: 5,
    min: 1,
    max: 50,
    hint: 'Orders allowed per script.',
    rule: 'Required, 1 – 50',
    blocks: 'Max orders per script must be between 1 and 50.',
    inPlan: 'max {max} orders',
  },
  maxBudgetForBotAction: {
    kind: 'number',
    label: 'Total capital',
    default: 30_000,
    prefix: '₹',
    min: 1_000,
    max: 1_000_000,
    hint: 'Maximum the bot can use across all trades. ₹1,000 – ₹10,00,000.',
    rule: 'Between ₹1,000 and ₹10,00,000',
    required: 'Required',
    blocks: 'Total capital must be between ₹1,000 and ₹10,00,000.',
    inPlan: 'max ₹{max}',
  },
  maxBudgetPerScript: {
    kind: 'number',
    label: 'Capital per trade',
    default: 20_000,
    prefix: '₹',
    min: 1_000,
    hint: 'Capital reserved for a single position.',
    rule: 'Min ₹1,000',
    required: 'Required',
    blocks: 'Capital per trade must be at least ₹1,000.',
    within: {
      key: 'maxBudgetForBotAction',
      rule: 'Cannot exceed total capital',
      blocks: 'Capital per trade cannot exceed total capital.',
    },
    inPlan: 'max ₹{max}',
  },
  maxSlipPercentage: {
    kind: 'number',
    label: 'Max slippage',
    default: 8,
    suffix: '%',
    min: 1,
    max: 100,
    hint: 'Max price difference accepted when placing an order.',
    rule: 'Required, 1 – 100',
    blocks: 'Max slippage must be between 1% and 100%.',
    inPlan: 'max {max}%',
  },
  safeModeTargetProfit: {
    kind: 'number',
    label: 'Pause at profit',
    default: 1_500,
    prefix: '₹',
    min: 0,
    hint: '0 disables the profit target.',
    rule: 'Target profit must be 0 or greater',
    inPlan: 'max ₹{max}',
  },
  safeModeTargetLoss: {
    kind: 'number',
    label: 'Pause at loss',
    default: 0,
    prefix: '₹',
    min: 0,
    hint: '0 disables the loss target.',
    rule: 'Loss limit must be 0 or greater',
    inPlan: 'max ₹{max}',
  },
  safeModeSlotCount: {
    kind: 'number',
    label: 'Profit slots',
    default: 4,
    min: 1,
    max: 10,
    hint: 'Splits the profit target into equal slots. Weak trades are booked at each slot and a retrace below a crossed slot cuts the rest. 1 disables slots.',
    rule: 'Slots must be between 1 and 10',
  },
  softTargetProfitPercentage: {
    kind: 'number',
    label: 'Soft target % of profit target',
    default: 0,
    suffix: '%',
    min: 0,
    max: 99,
    hint: 'Pause new trades when profit reaches this % of the profit target. 0 disables it.',
    rule: 'Soft target must be between 0 and 99',
    blocks: 'Soft target % must be between 0 and 99.',
  },
  softTargetHoldMinutes: {
    kind: 'number',
    label: 'Hold after pause (min)',
    default: 0,
    suffix: 'min',
    min: 0,
    max: 1_440,
    hint: 'Minimum minutes to keep new trades paused after the soft target is reached.',
    rule: 'Hold time must be between 0 and 1440',
    blocks: 'Hold after pause must be between 0 and 1440 minutes.',
  },
  allowedOpenPosition: {
    kind: 'number',
    label: 'Open trades at once',
    default: 3,
    min: 1,
    max: 50,
    hint: 'Maximum simultaneous open positions.',
    rule: 'Required, 1 – 50',
    blocks: 'Open trades at once must be between 1 and 50.',
    inPlan: 'max {max} positions',
  },
  riskLevel: {
    kind: 'choice',
    label: 'Risk level',
    default: null,
    hint: 'Low / Medium / High',
    options: [
      { label: 'Low', value: 'low' },
      { label: 'Medium', value: 'medium' },
      { label: 'High', value: 'high' },
    ],
  },
  upperRangeLimit: {
    kind: 'number',
    label: 'Upper strike range',
    default: 600,
    above: 0,
    hint: 'Upper limit in points.',
    rule: 'Upper range must be greater than 0',
    inPlan: 'max {max}',
  },
  lowerRangeLimit: {
    kind: 'number',
    label: 'Lower strike range',
    default: 600,
    above: 0,
    hint: 'Lower limit in points.',
    rule: 'Lower range must be greater than 0',
    inPlan: 'max {max}',
  },
  maxHoldingTime: {
    kind: 'number',
    label: 'Max holding time (min)',
    default: 0,
    min: 0,
    hint: 'Maximum position hold time. 0 disables it.',
    rule: 'Holding time must be 0 or greater',
    inPlan: 'max {max} min',
  },
  offWithMarket: { kind: 'switch', label: 'Auto stop with market', default: false },
  /** True lets the bot add lots. Name and label sound like the opposite, so the caption says what happens. */
  hasPauseNewLotAdd: {
    kind: 'switch',
    label: 'Pause new lots in safe mode',
    default: true,
    captions: {
      on: 'The bot adds new lots until it enters safe mode.',
      off: 'The bot adds no new lots: it starts in safe mode.',
    },
  },
  isLive: { kind: 'switch', label: 'Trading mode', default: false },
  status: {
    kind: 'switch',
    label: 'Start bot immediately',
    default: false,
    captions: {
      on: 'The bot will start trading when the market opens.',
      off: 'The bot is created paused. You can start it from the bot page.',
    },
    names: { on: 'Bot will start immediately', off: 'Bot will start paused' },
  },
  manualTradeOn: { kind: 'switch', label: 'Manual trading', default: false },
  flatTargetProfit: {
    kind: 'number',
    label: 'Flat target profit',
    default: 0,
    prefix: '₹',
    min: 0,
    hint: 'Fixed profit override. 0 disables it.',
    rule: 'Target profit must be 0 or greater',
  },
  isSellOn: { kind: 'switch', label: 'Sell trades', default: false, names: always('Allow sell trades') },
  isBuyOn: { kind: 'switch', label: 'Buy trades', default: true, names: always('Allow buy trades') },
  exitIfLossInLast: {
    kind: 'number',
    label: 'Exit if loss in last (min)',
    default: 5,
    min: 1,
    max: 60,
    hint: 'Exit if a loss occurred within this many minutes.',
    rule: 'Between 1 – 60',
  },
  checkTimeForExit: {
    kind: 'number',
    label: 'Check time for exit (min)',
    default: 30,
    min: 1,
    max: 120,
    hint: 'Minutes to check exit conditions after peak profit.',
    rule: 'Between 1 – 120',
  },
  carryForwardTrade: { kind: 'switch', label: 'Carry forward positions', default: false },
  autoScriptBudget: { kind: 'switch', label: 'Auto script budget', default: false },
  isAutoSafeModeOn: { kind: 'switch', label: 'Auto safe mode', default: false },
  keepProfitTradesOnSafeMode: {
    kind: 'switch',
    label: 'Keep profit trades on safe mode',
    default: false,
    captions: {
      on: 'On profit safe mode, profitable trades stay open and only losing trades are closed.',
      off: 'On safe mode, all open trades are closed.',
    },
    names: { on: 'Profitable trades stay open on safe mode', off: 'All trades close on safe mode' },
  },
} as const satisfies Record<string, NumberSetting | SwitchSetting | ChoiceSetting | IdentitySetting>

type Settings = typeof BOT_SETTINGS
type KeyOf<Kind> = { [Key in keyof Settings]: Settings[Key]['kind'] extends Kind ? Key : never }[keyof Settings]

export type NumberKey = KeyOf<'number'>
export type SwitchKey = KeyOf<'switch'>
type ChoiceKey = KeyOf<'choice'>
export type SettingKey = NumberKey | SwitchKey | ChoiceKey

/** An emptied number is null, not 0. */
export type SettingValues = Record<NumberKey, number | null> &
  Record<SwitchKey, boolean> &
  Record<ChoiceKey, string | null>

export const numberSetting = (key: NumberKey): NumberSetting => BOT_SETTINGS[key]
export const switchSetting = (key: SwitchKey): SwitchSetting => BOT_SETTINGS[key]

export const isNumberKey = (key: SettingKey): key is NumberKey => BOT_SETTINGS[key].kind === 'number'
export const isSwitchKey = (key: SettingKey): key is SwitchKey => BOT_SETTINGS[key].kind === 'switch'

/** The settings of a new bot. */
export function defaultSettings(): SettingValues {
  const defaults = Object.entries(BOT_SETTINGS).flatMap(([key, setting]) =>
    'default' in setting ? [[key, setting.default]] : [],
  )
  return Object.fromEntries(defaults) as SettingValues
}
