import type { TradeMethods } from './trade'

export type EnterpriseTradeMethods = Pick<TradeMethods, 'tradeList' | 'tradeView'>
