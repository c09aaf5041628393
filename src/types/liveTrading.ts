import type { Numeric } from './api'
import type { MarketKey } from './market'
import type { Trade } from './trade'

/** The budget and markets for trading by hand through a bot. Money in rupees. */
export interface LiveTradingConfiguration {
  bot_id: number | null
  /** The most that may be invested in open manual trades at a time. */
  total_budget: number
  /** The most that one trade may cost. */
  script_budget: number
  enabled_markets: MarketKey[]
}

/** A bot through which the user may trade by hand. */
export interface ManualTradeBot {
  id: number
  name: string
  botTypeName?: string
}

export interface SuggestedScript {
  id: number | string
  /** The contract's name. */
  name: string
  /** The contract's symbol, which is sent to open a trade on it. */
  script: string
  strikePrice: Numeric
  /** The price of a single unit. */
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

/** The suggested contracts on one market: calls and puts. */
export interface MarketScripts {
  ce: ScriptGroup
  pe: ScriptGroup
}

export type ScriptsByMarket = Partial<Record<MarketKey, MarketScripts>>

/** The answer to opening or closing a trade by hand. A refusal has no `data`. */
export interface ManualTradeAnswer {
  data?: Trade | null
  message?: string
  error?: string
}
