import type { DateScope } from '../../api'
import type { MarketKey } from '../../market'
import type { Trade, TradeListStats } from '../../trade'
import type { Data, Paged } from '../answers'
import type { ChoiceArgs, UserChoice } from './bots'

/** A trade of any user, with the names of its owner and its bot. */
export type AdminTradeRow = Trade

export interface AdminTradeFilters {
  tradeId?: number
  derivativeId?: number
  userId?: number
  botId?: number
  derivativeType?: 'CE' | 'PE'
  tradeType?: 'buy' | 'sell'
  isLive?: boolean
  pnlFilter?: 'profit' | 'loss' | 'breakeven'
  tradeStatus?: 'open' | 'closed'
  enableMarket?: MarketKey
  for?: DateScope
  from?: string
  to?: string
  pnlRangeFilter?: string
  holdingTimeFilter?: string
  botTypeId?: string
  /** Finds trades that have or lack certain records. */
  dataQuality?: 'has_minmax' | 'missing_minmax' | 'missing_bot' | 'missing_user' | 'missing_logs' | 'missing_derivative'
}

/** Requests of the staff about the trades of all users. */
export interface AdminTradeMethods {
  adminTradesList: (
    body: AdminTradeFilters & { per_page: number; page?: number },
  ) => Paged<AdminTradeRow, TradeListStats>
  getUsersWithTrades: (body: ChoiceArgs) => Data<UserChoice[]>
}
