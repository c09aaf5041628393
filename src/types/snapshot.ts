import type { Numeric } from './api'
import type { MarketOpenCount, MarketQuote } from './market'

/** P&L of one kind: net, booked (closed trades) or unbooked (open ones). Money in rupees. A missing one is all zeros. */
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

/** The one-record summary of an account. */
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
  /** The trading day that the figures of today belong to, year-month-day. */
  todayDate?: string
  /** Whether the broker's access token is valid; `userTokenValidateUrl` renews it. */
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
  /** Entries that are not records (empty texts) do occur and are skipped. */
  market?: (MarketQuote | string)[] | null
  openTradesByMarket?: MarketOpenCount[] | null
}
