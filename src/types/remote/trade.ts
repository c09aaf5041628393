import type { ActionAnswer, Numeric } from '../api'
import type { BulkCloseAnswer, Trade, TradeListStats } from '../trade'
import type { Data, Paged } from './answers'
import type { PeriodArgs } from './bot'

export interface TradeListArgs extends PeriodArgs {
  perPage: number
  page?: number
  tradeId?: Numeric
  botId?: Numeric
  derivativeId?: Numeric
  derivativeType?: string
  tradeType?: string
  pnlFilter?: string
  tradeStatus?: string
  holdingTimeFilter?: string
  botTypeId?: string
  pnlRangeFilter?: string
  isLive?: boolean
}

/** Sent in the address: the page unless it is the first, and its size unless it is the usual one. */
interface PageInAddress {
  page?: number
  perPage?: number
}

export interface TradeMethods {
  tradeList: (body: TradeListArgs, query?: PageInAddress) => Paged<Trade, TradeListStats>
  tradeFeeds: (body: { perPage: number }, query?: PageInAddress) => Paged<Trade>
  tradeView: (body: { data: { id: number } }) => Data<Trade>
  closeSingleTrade: (body: { data: { tradeId: number } }) => ActionAnswer
  /** Closes the given trades, or those that one of the service's filters finds. */
  bulkCloseTrades: (body: { data: { tradeIds: number[] } | { filterType: string } }) => BulkCloseAnswer
  getOpenTradesPreview: () => Data<Trade[]>
}
