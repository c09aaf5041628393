import type { Trade, TradeListStats } from '../../trade'
import type { Paged } from '../answers'
import type { TradeListArgs } from '../trade'

interface StaffTradeListArgs extends Omit<TradeListArgs, 'perPage'> {
  per_page: number
}

/** The trades of all users. */
export interface AdminTradeMethods {
  adminTradesList: (body: StaffTradeListArgs) => Paged<Trade, TradeListStats>
}
