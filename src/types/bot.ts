import type { ActionAnswer, DateScope, Numeric } from './api'

/** The settings that a user can change. A number without a value is null. */
export interface BotSettings {
  name: string
  status: boolean
  isLive: boolean
  allowedLot: Numeric | null
  minProfitPercentage: Numeric | null
  maxOrderExecute: Numeric | null
  maxBudgetForBotAction: Numeric | null
  maxBudgetPerScript: Numeric | null
  maxHedge: Numeric | null
  maxSlipPercentage: Numeric | null
  safeModeTargetProfit: Numeric | null
  safeModeTargetLoss: Numeric | null
  safeModeSlotCount: Numeric | null
  allowedOpenPosition: Numeric | null
  riskLevel: Numeric | null
  softTargetProfitPercentage: Numeric | null
  softTargetHoldMinutes: Numeric | null
  keepProfitTradesOnSafeMode: boolean
  upperRangeLimit: Numeric | null
  lowerRangeLimit: Numeric | null
  maxHoldingTime: Numeric | null
  flatTargetProfit: Numeric | null
  exitIfLossInLast: Numeric | null
  checkTimeForExit: Numeric | null
  offWithMarket: boolean
  manualTradeOn: boolean
  isSellOn: boolean
  isBuyOn: boolean
  carryForwardTrade: boolean
  autoScriptBudget: boolean
  isAutoSafeModeOn: boolean
}

export interface BotSafeMode {
  isInSafeMode?: boolean
  /** True while the bot may add new lots, false in safe mode: the opposite of what the name says. */
  hasPauseNewLotAdd?: boolean
  safeModeActivatedAt?: string | null
  /**
   * "safeMode": the profit target was reached. "safeModeLoss": the loss limit was hit. Anything else: switched by hand.
   */
  safeModeConversionType?: string | null
  isSoftTargetPaused?: boolean
}

/** A bot's figures in the period that was asked for. Money in rupees. */
export interface BotStats {
  tradeProfitAndLossRation: Numeric
  totalInvest: Numeric
  tradeCount: number
  profitTradeCount: number
  lossTradeCount: number
  netProfitAndLoss: Numeric
  netProfitAndLossInPercentage: Numeric
  profitScriptsCount: number
  lossScriptsCount: number
  openTradeCount: number
  openProfitTradeCount: number
  openLossTradeCount: number
  todayPeakBudget: Numeric
  pnlPercentageOnPeakBudget: Numeric
  maxProfit: Numeric
  maxProfitAt: string | null
  maxProfitInPercentage: Numeric
  minProfit: Numeric
  minProfitAt: string | null
  minProfitInPercentage: Numeric
  safeStats: Partial<
    Record<
      | 'todayTrades'
      | 'todayProfitTrades'
      | 'todayLossTrades'
      | 'todayInvest'
      | 'overallTrades'
      | 'overallProfitTrades'
      | 'overallLossTrades'
      | 'overallProfitAndLoss'
      | 'overallPeakBudget',
      Numeric | null
    >
  >
  dataPeriodFrom: string | null
  dataPeriodTo: string | null
  dataPeriodDays: number | null
  dataPeriodLabel: string | null
}

/** A bot as the service lists it. Any field but the id may be missing from an answer. */
export interface Bot extends Partial<BotSettings>, BotSafeMode, Partial<BotStats> {
  id: number
  botTypeKey?: string
  botTypeName?: string
  /** Market keys joined by commas. */
  enableMarkets?: string
  demate_accounts_model_id?: number | null
  strategies_id?: number | null
  strategyName?: string | null
  can_edit_strategies?: boolean
  userId?: number
  userName?: string
  userEmail?: string
  userLocked?: boolean
  userStatus?: unknown
  errors?: string[]
}

export interface BotListStats {
  activeCount: number
  inactiveCount: number
  liveCount: number
  totalPnl: Numeric
  totalBots: number
}

export interface BotFilters {
  statusFilter: string | null
  botTypeId: string | null
  pnlFilter: string | null
  isLiveFilter: string | null
  safeModeFilter: string | null
  dateFrom: string | null
  dateTo: string | null
  dateFor: DateScope | null
  idFilter: Numeric | null
}

/** The answer to saving or duplicating a bot. The bot's id is in `data` or beside it. */
export interface BotSaveAnswer extends ActionAnswer {
  id?: number
  data?: { id?: number } | null
}

export interface BotQuickActionAnswer extends ActionAnswer {
  /** Only the action that switches safe mode sends this. */
  result?: { now_in_safe_mode?: boolean } | null
}

/** A trading strategy that a bot runs. */
export interface Strategy {
  /** The number that a bot keeps in `strategies_id`. */
  id: number
  name: string
  key: string
}

/** One change to a bot's settings. */
export interface BotModification {
  id: number
  botId?: number
  user_name?: string
  /** Such as "2026-03-14 12:00:00", which is Indian time unless it names a zone. */
  created_at?: string
  changed_fields?: string[]
  old_values?: Record<string, unknown> | null
  new_values?: Record<string, unknown> | null
}

/** An option contract that a bot watches. Money in rupees. */
export interface BotSuggestedScript {
  id: number
  script?: string
  /** Shown where `script` is empty. */
  name?: string
  lotSize?: Numeric
  currentRate?: Numeric
  pnl?: Numeric
  pnlInPercentage?: Numeric
  /** Whether the price is rising, or how strongly. */
  upTrend?: boolean | Numeric
  downTrend?: boolean | Numeric
  fluctuationPercentage?: Numeric | null
  fluctuation?: Numeric | null
  suggestedCount?: Numeric
}

interface ScriptGroup {
  count?: number
  scripts?: BotSuggestedScript[]
}

/** The suggested contracts: calls and puts. */
export interface SuggestedScripts {
  ce?: ScriptGroup
  pe?: ScriptGroup
}
