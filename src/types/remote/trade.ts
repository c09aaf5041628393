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

/** Only what is out of the ordinary travels in the address. */
interface PageQuery {
  page?: number
  perPage?: number
}

export interface TradeMethods {
  tradeList: (body: TradeListArgs, query?: PageQuery) => Paged<Trade, TradeListStats>
  tradeFeeds: (body: { perPage: number }, query?: PageQuery) => Paged<Trade>
  tradeView: (body: { data: { id: number } }) => Data<Trade>
  closeSingleTrade: (body: { data: { tradeId: number } }) => ActionAnswer
  /** Closes the named trades, or those that a filter of the service picks. */
  bulkCloseTrades: (body: { data: { tradeIds: number[] } | { filterType: string } }) => BulkCloseAnswer
  getOpenTradesPreview: () => Data<Trade[]>
}
