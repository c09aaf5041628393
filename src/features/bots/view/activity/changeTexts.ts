import { rowsOf } from '@/shared/answers/rows'
import { formatNumber } from '@/shared/formats/formatters'
import { formatTime, parseServerTime, shortAge } from '@/shared/formats/times'
import type { BotModification } from '@/types/bot'
import { BOT_SETTINGS } from '../../widgets/settings/catalogue'

const LABELS: Partial<Record<string, string>> = {
  name: 'Bot Name',
  allowedLot: 'Max Lot/Script',
  minProfitPercentage: 'Min Profit %',
  maxOrderExecute: 'Max Order/Script',
  maxBudgetForBotAction: 'Max Budget',
  maxBudgetPerScript: 'Max Budget/Script',
  hasPauseNewLotAdd: 'Allow New Trades',
  isAutoSafeModeOn: 'Auto Safe Mode',
  keepProfitTradesOnSafeMode: 'Keep Profit Trades On Safe Mode',
  maxHedge: 'Max Hedge %',
  maxSlipPercentage: 'Max Slippage %',
  upperRangeLimit: 'Upper Strike Range',
  lowerRangeLimit: 'Lower Strike Range',
  maxHoldingTime: 'Max Holding Time',
  isLive: 'Live Trading',
  offWithMarket: 'Auto-off with Market',
  carryForwardTrade: 'Carry Forward',
  autoScriptBudget: 'Auto Script Budget',
  safeModeTargetProfit: 'Safe Mode Target',
  safeModeSlotCount: 'Safe Mode Target Slots',
  softTargetProfitPercentage: 'Soft Target %',
  softTargetHoldMinutes: 'Soft Target Hold',
  isSellOn: 'Sell On',
  isBuyOn: 'Buy On',
  flatTargetProfit: 'Flat Target Profit',
  strategies_id: 'Strategy',
  exitIfLossInLast: 'Exit if Loss In',
  checkTimeForExit: 'Check Time For Exit',
  isRoot: 'Root Bot',
  enableMarkets: 'Markets',
  manualTradeOn: 'Manual Trading',
  status: 'Active Status',
  riskLevel: 'Risk Level',
}

const switchNames = Object.entries(BOT_SETTINGS)
  .filter(([, { kind }]) => kind === 'switch')
  .map(([name]) => name)
/** The fields that are on or off. `isRoot` isn't among the settings, but the service tells of its changes too. */
const SWITCHES = new Set([...switchNames, 'isRoot'])

function numberText(name: string, value: number): string {
  if (name.includes('Percentage') || name === 'maxHedge') return `${value}%`
  if (name !== 'softTargetHoldMinutes' && /Budget|Profit|Target/.test(name)) return `₹${formatNumber(value)}`
  return String(value)
}

/** Writes a setting's value for the list of changes. */
export function valueText(name: string, value: unknown): string {
  if (value === undefined || value === null) return '—'
  if (SWITCHES.has(name)) return value && value !== '0' ? 'ON' : 'OFF'
  if (typeof value === 'number') return numberText(name, value)
  return typeof value === 'string' ? value : (JSON.stringify(value) ?? '—')
}

export const changesOf = ({ changed_fields, old_values, new_values }: BotModification) =>
  rowsOf(changed_fields).map((name) => ({
    name,
    label: LABELS[name] ?? name,
    before: valueText(name, old_values?.[name]),
    after: valueText(name, new_values?.[name]),
  }))

const WITH_TIME = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit', hour12: true } as const

/** Tells how long ago a change was made. */
export function changeAge(createdAt: string | undefined, now = Date.now()): string {
  if (!createdAt) return ''
  const date = parseServerTime(createdAt)
  if (!date) return createdAt
  return shortAge(date, 'just now', now) ?? formatTime(date, WITH_TIME)
}
