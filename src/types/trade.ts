import type { ActionAnswer, DateScope, Numeric } from './api'
import type { TimeRange } from './market'
import type { TradeLog } from './tradeLog'

export interface TradeOrder {
  id: number
  orderId: string
  status: 'completed' | 'pending' | 'failed' | 'trade_not_found'
  createdAt: string
  updatedAt: string
}

export interface PricePoint {
  time: string
  ltp: Numeric
}

/** The prices during the day of a trade, by the length of the time range that they cover. */
export type PriceSeries = Partial<Record<TimeRange, PricePoint[]>>

/** The state of a trade at one time. `rate` is the price. */
export interface TradeSample {
  time?: string
  pnl?: Numeric
  rate?: Numeric
}

/**
 * A trade, as the service sends it in lists, for a single trade and on the channel of open trades. Any field but the id
 * may be missing.
 */
export interface Trade {
  id: number
  botId?: number
  botName?: string
  botTypeName?: string
  userId?: number
  userName?: string
  /** The machine that runs the trade. Sent only for enterprise trades. */
  machineKey?: string
  derivativeId?: number
  derivativeName?: string
  derivativeIsExpired?: boolean
  baseDerivativeName?: string
  marketName?: string
  isSell?: boolean
  isLive?: boolean
  openLtp?: Numeric
  closeLtp?: Numeric | null
  currentLtp?: Numeric
  lotSize?: Numeric
  unit?: Numeric
  totalInvest?: Numeric
  costAtOpenLtp?: Numeric
  /** The final result of a closed trade. It may be missing while the trade is open. */
  totalPNL?: Numeric | null
  /** The result so far. Sent only in the preview before several trades are closed. */
  currentPnl?: Numeric
  totalReturn?: Numeric
  hasProfit?: boolean
  isOrderClosed?: boolean
  closedWithSafeMode?: boolean
  isTradeValid?: boolean | null
  openAt?: string
  closedAt?: string | null
  openAtDate?: string
  closedAtDate?: string | null
  openAtTime?: string
  closedAtTime?: string | null
  holdingInMinutes?: Numeric
  maxProfit?: Numeric
  minProfit?: Numeric
  maxProfitPercentage?: Numeric
  minProfitPercentage?: Numeric
  maxProfitAt?: string | null
  minProfitAt?: string | null
  maxPrice?: Numeric
  minPrice?: Numeric
  maxPriceAt?: string | null
  minPriceAt?: string | null
  logs?: TradeLog[]
  orders?: TradeOrder[]
  derivativeTimeLogs?: PriceSeries | null
  baseDerivativeTimeLogs?: PriceSeries | null
  tradeHistory?: { profitAndLossStatus?: { last60Seconds?: TradeSample[] | null } | null } | null
}

export interface TradeFilters {
  tradeId: Numeric | null
  botId: Numeric | null
  derivativeId: Numeric | null
  derivativeType: string | null
  tradeType: string | null
  pnlFilter: string | null
  tradeStatus: string | null
  dateFrom: string | null
  dateTo: string | null
  dateFor: DateScope | null
  holdingTimeFilter: string | null
  botTypeId: string | null
  pnlRangeFilter: string | null
  isLive: boolean | null
}

export interface TradeListStats {
  openCount: number
  closedCount: number
  totalPnl: Numeric
  winRate: Numeric
  totalTrades: number
}

export interface BulkCloseAnswer extends ActionAnswer {
  result?: { closed_count?: number; total_pnl?: Numeric } | null
}
