import type { Numeric } from './api'
import type { Bot } from './bot'

/** The numbers of bots in the whole service, by their state and kind. */
export interface BotBreakdown {
  totalBotsAll: Numeric
  /** Bots that are switched on. */
  activeBots: Numeric
  inactiveBots: Numeric
  liveBots: Numeric
  paperBots: Numeric
  /** Bots that staff run themselves. */
  rootBots: Numeric
  multiMarketBots: Numeric
  botsWithOpenTrades: Numeric
  /** All bots in safe mode, also those that were switched by hand. */
  safeModeAutoBots: Numeric
  /** Bots that are in safe mode because they have reached a target or a limit. */
  safeModeConvertedBotCount: Numeric
  safeModeProfitCount: Numeric
  safeModeLossCount: Numeric
  /** Bots that never go into safe mode by themselves. */
  safeModeExcludedBots: Numeric
}

/** The numbers of bots that went into safe mode with a profit and with a loss. */
export interface SafeModeCounts {
  positive: Numeric
  negative: Numeric
}

export interface SafeModeSpikes {
  buckets: (SafeModeCounts & { label: string })[]
  totals: Partial<SafeModeCounts & { total: Numeric }> | null
}

/** A bot with the numbers of its trading days that ended in profit and in loss. */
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
