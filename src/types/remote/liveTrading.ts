import type { LiveTradingConfiguration, ManualTradeAnswer, ManualTradeBot, ScriptsByMarket } from '../liveTrading'
import type { MarketKey } from '../market'
import type { Trade } from '../trade'
import type { Data } from './answers'

interface OpenTradeArgs {
  bot_id: number
  script: string
  unit: number
  is_live_trade: boolean
  trade_type: 'buy' | 'sell'
}

/** Requests for trading by hand through a bot. */
export interface LiveTradingMethods {
  getManualTradeBots: () => Data<ManualTradeBot[]>
  getConfiguration: (body: { data: { bot_id: number | null } }) => Data<Partial<LiveTradingConfiguration>>
  saveConfiguration: (body: { data: LiveTradingConfiguration }) => Data<Partial<LiveTradingConfiguration>>
  getSuggestedScripts: (body: { data: { markets: readonly MarketKey[] } }) => Data<ScriptsByMarket>
  getOpenTrades: (body: { data: { bot_id: number } }) => Data<Trade[]>
  openTrade: (body: { data: OpenTradeArgs }) => ManualTradeAnswer
  closeTrade: (body: { data: { trade_id: number; is_live_trade: boolean } }) => ManualTradeAnswer
}
