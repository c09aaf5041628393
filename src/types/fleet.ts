import type { Numeric } from './api'
import type { Bot } from './bot'

/** How many of the service's bots are what. */
export interface BotBreakdown {
  totalBotsAll: Numeric
  /** Switched on. */
  activeBots: Numeric
  inactiveBots: Numeric
  liveBots: Numeric
  paperBots: Numeric
  /** Run by the staff. */
  rootBots: Numeric
  multiMarketBots: Numeric
  botsWithOpenTrades: Numeric
  /** In safe mode, however they came there. */
  safeModeAutoBots: Numeric
  /** Those that have reached a target or a limit. */
  safeModeConvertedBotCount: Numeric
  safeModeProfitCount: Numeric
  safeModeLossCount: Numeric
  /** These never go there by themselves. */
  safeModeExcludedBots: Numeric
}

/** How many bots went into safe mode with a profit, and how many with a loss. */
export interface SafeModeCounts {
  positive: Numeric
  negative: Numeric
}

export interface SafeModeSpikes {
  buckets: (SafeModeCounts & { label: string })[]
  totals: Partial<SafeModeCounts & { total: Numeric }> | null
}

/** A bot and its trading days. */
export interface ProfitableDaysBot extends Pick<
  Bot,
  'id' | 'name' | 'botTypeName' | 'userId' | 'userName' | 'netProfitAndLoss'
> {
  profitDays: number
  lossDays: number
  totalDays: number
  /** In percent. */
  dayWinRate: Numeric
}
