import type { Trade } from '../trade'
import type { Data } from './answers'
import type { TradeMethods } from './trade'

export interface EnterpriseTradeMethods extends Pick<TradeMethods, 'tradeList'> {
  tradeView: (body: { data: { tradeId: number } }) => Data<Trade>
}
