import { formatNumber, toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Bot } from '@/types/bot'
import { numberSetting, type NumberKey } from '../../widgets/settings/catalogue'
import { atLeast, between, wholeAboveZero, type Rule } from '../../widgets/settings/rules'

/** A setting that is edited in its own row. */
export interface SettingRow {
  key: NumberKey
  label: string
  help: string
  rule: Rule
  tone?: Tone
  /** Shown and offered where the record has no value. 0 by default. */
  fallback?: number
  /** What 0 means, where that is no amount. */
  zero?: string
}

interface SettingColumn {
  title: string
  help: string
  rows: readonly SettingRow[]
}

const positive = wholeAboveZero('Must be positive')
const notNegative = atLeast(0, 'Must be >= 0')

export const SETTING_COLUMNS: readonly SettingColumn[] = [
  {
    title: 'Order Limits',
    help: 'Controls how many orders and lots the bot can execute per script',
    rows: [
      {
        key: 'allowedLot',
        label: 'Allowed Lot',
        help: 'Maximum number of lots the bot can trade per script',
        rule: positive,
      },
      {
        key: 'allowedOpenPosition',
        label: 'Allowed Open Positions',
        help: 'Maximum number of simultaneous open positions the bot can hold',
        rule: positive,
        fallback: 3,
      },
      {
        key: 'maxOrderExecute',
        label: 'Max Orders',
        help: 'Maximum number of orders the bot can execute per script',
        rule: positive,
      },
      {
        key: 'maxBudgetForBotAction',
        label: 'Max Budget (Bot)',
        help: 'Total budget cap for the bot across all scripts',
        rule: notNegative,
      },
      {
        key: 'maxBudgetPerScript',
        label: 'Max Budget/Script',
        help: 'Maximum budget allocated per individual option script',
        rule: notNegative,
      },
    ],
  },
  {
    title: 'Risk Controls',
    help: 'Manages profit targets, loss limits, and slippage tolerance',
    rows: [
      {
        key: 'minProfitPercentage',
        label: 'Min Profit %',
        help: 'Minimum profit percentage target for each trade',
        rule: notNegative,
        tone: 'profit',
      },
      {
        key: 'maxHedge',
        label: 'Max Hedge %',
        help: 'Maximum hedge percentage allowed per position',
        rule: notNegative,
        tone: 'warn',
      },
      {
        key: 'safeModeTargetProfit',
        label: 'Safe Mode Target',
        help: 'Profit target in INR that triggers safe mode and pauses new trades',
        rule: notNegative,
        tone: 'profit',
        zero: 'no target',
      },
      {
        key: 'safeModeSlotCount',
        label: 'Safe Mode Target Slots',
        help: 'Splits the target into equal slots (target / slots). Weak trades are booked at each slot and retracing below a crossed slot cuts the rest. 1 = off.',
        rule: between(1, 10, 'Between 1 and 10'),
        fallback: 4,
      },
      {
        key: 'safeModeTargetLoss',
        label: 'Safe Mode Loss Target',
        help: 'Loss limit in INR that triggers safe mode to prevent further losses',
        rule: notNegative,
        tone: 'loss',
        zero: 'no limit',
      },
      {
        key: 'softTargetProfitPercentage',
        label: 'Soft Target %',
        help: 'Pause new automated trades once profit reaches this % of the Safe Mode Target. Existing trades keep running. 0 disables it.',
        rule: between(0, 99, 'Between 0 and 99'),
      },
      {
        key: 'softTargetHoldMinutes',
        label: 'Soft Target Hold',
        help: 'Minimum minutes to keep holding new trades after the soft target pause starts, even if profit dips below the threshold',
        rule: between(0, 1440, 'Between 0 and 1440'),
      },
      {
        key: 'maxSlipPercentage',
        label: 'Max Slippage %',
        help: 'Maximum allowed slippage percentage for order execution',
        rule: notNegative,
        tone: 'warn',
      },
    ],
  },
]

export const settingValue = ({ key, fallback = 0 }: SettingRow, bot: Bot): number => toNumber(bot[key], fallback)

/** Writes a setting's value with its unit. The number of slots also tells what each slot is worth. */
export function settingText(row: SettingRow, bot: Bot): string {
  const { prefix = '', suffix = '' } = numberSetting(row.key)
  const value = settingValue(row, bot)
  const text = `${prefix}${formatNumber(value)}${suffix === 'min' ? ' min' : suffix}`
  if (!value && row.zero) return `${text} (${row.zero})`
  if (row.key !== 'safeModeSlotCount') return text
  const slots = Math.min(10, Math.max(1, value))
  return `${text} × ₹${formatNumber(toNumber(bot.safeModeTargetProfit) / slots)}`
}
