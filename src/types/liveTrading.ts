import type { Numeric } from './api'
import type { MarketKey } from './market'
import type { Trade } from './trade'

/** What a bot may be traded by hand with. Money in rupees. */
export interface LiveTradingConfiguration {
  bot_id: number | null
  /** The most that may be invested in open manual trades. */
  total_budget: number
  /** The most that one trade may cost. */
  script_budget: number
  enabled_markets: MarketKey[]
}

/** A bot that may be traded by hand. */
export interface ManualTradeBot {
  id: number
  name: string
  botTypeName?: string
}

export interface SuggestedScript {
  id: number | string
  /** The contract's name. */
  name: string
  /** Names the contract to the service when a trade is opened on it. */
  script: string
  strikePrice: Numeric
  /** Of one unit of quantity. */
  cost: Numeric
  pnl: Numeric
  pnlInPercentage: Numeric
  type: string
  lotSize: Numeric
}

interface ScriptGroup {
  count: number
  scripts: SuggestedScript[]
}

/** The suggestions on one market: calls and puts. */
export interface MarketScripts {
  ce: ScriptGroup
  pe: ScriptGroup
}

export type ScriptsByMarket = Partial<Record<MarketKey, MarketScripts>>

/** A refusal holds no `data`. */
export interface ManualTradeAnswer {
  data?: Trade | null
  message?: string
  error?: string
}
