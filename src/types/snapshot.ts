import type { Numeric } from './api'
import type { MarketOpenCount, MarketQuote } from './market'

/**
 * Results of one kind: of all trades (`net`), of closed ones (`booked`) or of open ones (`unbooked`). Money in rupees.
 * A missing bucket counts as all zeros.
 */
export interface PnlBucket {
  capital: Numeric
  totalPnL: Numeric
  totalPnLInPercentage: Numeric
  totalTrades: Numeric
  positiveTradeCount: Numeric
  negativeTradeCount: Numeric
  peakBudget: Numeric
  win_rate?: Numeric
}

export interface PnlBuckets {
  net?: Partial<PnlBucket> | null
  booked?: Partial<PnlBucket> | null
  unbooked?: Partial<PnlBucket> | null
}

/** The summary of a user's account, from which the dashboard is made. */
export interface AccountSnapshot extends PnlBuckets {
  accountId?: number | string
  userName?: string
  userRole?: Numeric
  isLiveAllowed?: boolean
  isLiveTradingCoolingOff?: boolean
  liveTradingAvailableAt?: string | null
  planId?: number | null
  planName?: string | null
  isMarketOpen?: boolean
  /** The trading day to which today's figures belong, written year-month-day. */
  todayDate?: string
  /** Whether the broker's access token is valid. If not, the user renews it at `userTokenValidateUrl`. */
  isAccessTokenValid?: boolean
  userTokenValidateUrl?: string | null
  isEnterpriseAllotted?: boolean
  isBotConfigured?: boolean
  isDemeteAccountConfigured?: boolean
  botsCount?: number
  activeBotsCount?: number
  demateAccountsCount?: number
  totalOpenTrades?: number
  todayTotalTrades?: number
  dashboardStrip?: { today?: PnlBuckets | null; overall?: PnlBuckets | null } | null
  /** The service sometimes sends empty texts among the records. They are skipped. */
  market?: (MarketQuote | string)[] | null
  openTradesByMarket?: MarketOpenCount[] | null
}
