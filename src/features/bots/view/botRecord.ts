import { withChanges } from '@/shared/forms/changes'
import type { Bot } from '@/types/bot'

const DEFAULTS: Bot = {
  id: 0,
  name: '',
  botTypeName: '',
  botTypeKey: '',
  status: false,
  allowedLot: 1,
  minProfitPercentage: 18,
  maxOrderExecute: 5,
  maxBudgetForBotAction: 0,
  maxBudgetPerScript: 20_000,
  hasPauseNewLotAdd: true,
  maxHedge: 8,
  safeModeTargetProfit: 0,
  safeModeTargetLoss: 0,
  safeModeSlotCount: 4,
  maxSlipPercentage: 0,
  keepProfitTradesOnSafeMode: false,
  riskLevel: null,
  allowedOpenPosition: 3,
  tradeProfitAndLossRation: 100,
  totalInvest: 0,
  tradeCount: 0,
  profitTradeCount: 0,
  lossTradeCount: 0,
  netProfitAndLoss: 0,
  netProfitAndLossInPercentage: 0,
  profitScriptsCount: 0,
  lossScriptsCount: 0,
  openTradeCount: 0,
  openProfitTradeCount: 0,
  openLossTradeCount: 0,
  isLive: false,
  enableMarkets: '',
  manualTradeOn: false,
}

/** Completes a bot's record with defaults for what the service leaves out. */
export function normaliseBot(record: Partial<Bot> = {}): Bot {
  const bot = { ...DEFAULTS, ...record }
  return {
    ...bot,
    safeModeTargetProfit: bot.safeModeTargetProfit ?? 0,
    maxSlipPercentage: bot.maxSlipPercentage ?? 0,
  }
}

/** Splits a comma-separated text into its keys. */
export const keysIn = (text?: string | null): string[] => (text ?? '').split(',').filter(Boolean)

/**
 * Returns the markets of a bot as it is by now, with those added and removed that a form has changed since `before`.
 */
export const withTicks = ({ enableMarkets }: Bot, ticked: readonly string[], before: readonly string[]): string =>
  withChanges({ keys: keysIn(enableMarkets) }, { keys: ticked }, { keys: before }).keys.join(',')
