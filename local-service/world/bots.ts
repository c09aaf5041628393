import type { BotSafeMode, BotSettings } from '@/types/bot'
import type { MarketKey } from '@/types/market'

/** A bot's settings. Its figures are worked out from its trades when somebody asks. */
export interface BotRecord extends BotSettings, Required<BotSafeMode> {
  id: number
  userId: number
  /** Whether the bot runs on the enterprise server, which has lists of its own. */
  isEnterprise: boolean
  botTypeKey: MarketKey
  enableMarkets: string
  demate_accounts_model_id: number | null
  strategies_id: number | null
  flatTargetProfit: number
  isSellOn: boolean
  isBuyOn: boolean
  exitIfLossInLast: number
  checkTimeForExit: number
  carryForwardTrade: boolean
  autoScriptBudget: boolean
  isAutoSafeModeOn: boolean
}

export const NEW_BOT: Omit<BotRecord, 'id' | 'userId' | 'name'> = {
  isEnterprise: false,
  botTypeKey: 'nifty_50',
  enableMarkets: 'nifty_50',
  demate_accounts_model_id: null,
  strategies_id: 1,
  status: false,
  isLive: false,
  allowedLot: 1,
  minProfitPercentage: 18,
  maxOrderExecute: 5,
  maxBudgetForBotAction: 30_000,
  maxBudgetPerScript: 20_000,
  maxHedge: 8,
  maxSlipPercentage: 8,
  safeModeTargetProfit: 1_500,
  safeModeTargetLoss: 0,
  safeModeSlotCount: 4,
  allowedOpenPosition: 3,
  riskLevel: null,
  softTargetProfitPercentage: 0,
  softTargetHoldMinutes: 0,
  keepProfitTradesOnSafeMode: false,
  upperRangeLimit: 600,
  lowerRangeLimit: 600,
  maxHoldingTime: 0,
  offWithMarket: false,
  manualTradeOn: false,
  flatTargetProfit: 0,
  isSellOn: false,
  isBuyOn: true,
  exitIfLossInLast: 5,
  checkTimeForExit: 30,
  carryForwardTrade: false,
  autoScriptBudget: false,
  isAutoSafeModeOn: false,
  isInSafeMode: false,
  hasPauseNewLotAdd: true,
  safeModeActivatedAt: null,
  safeModeConversionType: null,
  isSoftTargetPaused: false,
}
