import type { Numeric } from './api'
import type { MarketKey } from './market'

/** An option contract. Prices in rupees. */
export interface Derivative {
  id: number | string
  name: string
  /** The trading symbol. */
  script?: string
  /** "CE" or "PE". */
  optionType?: string | null
  strikePrice?: Numeric | null
  expiry?: string | null
  lotSize?: Numeric
  ltp?: Numeric
  open?: Numeric
  bidP?: Numeric
  askP?: Numeric
  /** The average traded price. */
  atp?: Numeric
  todayChange?: Numeric
  todayChangePercent?: Numeric | null
  updatedAt?: string | null
}

/** An instrument as staff see it: an index or an option contract, with the trades of all users. */
export interface StaffDerivative extends Derivative {
  /** "index" for an index, anything else for an option contract. */
  marketType?: string
  isExpired?: boolean
  totalTrades?: Numeric
  /** Trades that bots have opened. */
  botTrades?: Numeric
  /** Trades that users have opened by hand. */
  userTrades?: Numeric
  hasTrade?: boolean
  hasBotTrade?: boolean
  hasUserTrade?: boolean
  createdAt?: string | null
}

/** An option contract in the list of a market. */
export interface MarketContractRow extends Derivative {
  /** Only trades of the signed-in user. */
  totalTrades?: Numeric
}

/** One of the contracts that have moved most or were traded most. */
export interface MarketMover {
  id: number | string
  name: string
  optionType?: string | null
  expiry?: string | null
  strikePrice?: Numeric | null
  ltp?: Numeric
  /** The change in rupees. */
  gain?: Numeric
  gainPercent?: Numeric | null
  totalTrades?: Numeric
}

/** The numbers of a market's contracts that have risen and fallen. */
export interface MarketBreadth {
  totalContracts: Numeric
  ceContracts: Numeric
  ceAdvancing: Numeric
  ceDeclining: Numeric
  peContracts: Numeric
  peAdvancing: Numeric
  peDeclining: Numeric
}

export interface MarketMovers {
  gainers?: MarketMover[] | null
  losers?: MarketMover[] | null
  mostTraded?: MarketMover[] | null
  breadth?: MarketBreadth
}

export interface SuggestedContract {
  id: number | string
  name: string
  /** "ce" or "pe", in upper or lower case. */
  type: string
  cost: Numeric
  suggestedCount: Numeric
  pnl: Numeric
  pnlInPercentage: Numeric
}

export interface MarketSuggestions {
  totalCount: Numeric
  suggestedIds: (number | string)[]
  suggestedScripts: SuggestedContract[]
}

/** A trade, as a market's chart marks it. */
export interface ChartTrade {
  id: number | string
  /** In seconds since 1970, or as a text with the date. */
  time: number | string
  isSell: boolean
  type?: string
  optionType?: string | null
  contractName?: string
  units?: Numeric
  lotSize?: Numeric
  price?: Numeric
  totalInvest?: Numeric
  botName?: string
  isTradeClosed?: boolean
  currentPnl?: Numeric | null
  totalPNL?: Numeric | null
}

/** A market in the list of all markets. */
export interface MarketOverview {
  key: MarketKey
  name: string
  shortName: string
  isUp: boolean
  ltp?: Numeric
  netChange?: Numeric
  netChangePercent?: Numeric
  expiryDaysRemaining?: number | null
  expiryDate?: string | null
  lotSize?: Numeric
  contractsCount?: Numeric
  suggestions?: { totalCount?: Numeric } | null
  topGainers?: MarketMover[] | null
  topLosers?: MarketMover[] | null
}

/** The signed-in user's trades on one contract. */
export interface ContractTradeStats {
  totalTrades: Numeric
  openTrades: Numeric
  closedTrades: Numeric
  totalPnl: Numeric
  winRate: Numeric
  winningTrades: Numeric
}

/** The movement of a contract's price. */
export interface TrendAnalysis {
  upTrend: boolean
  downTrend: boolean
  upTrendCount: Numeric
  downTrendCount: Numeric
  fluctuationPercentage: Numeric
  highest: Numeric
  lowest: Numeric
  average: Numeric
  averageMovement: Numeric
}

export interface ContractSuggestion {
  type?: string
  suggestedCount?: Numeric
  cost?: Numeric
  currentRate?: Numeric
  lotSize?: Numeric
  pnl?: Numeric
  pnlInPercentage?: Numeric
  updatedAt?: string | null
}

/** Everything that the screen of a single contract shows. */
export interface DerivativeDetails {
  derivative?: Derivative | null
  tradeStats?: Partial<ContractTradeStats> | null
  analyzedData?: Partial<TrendAnalysis> | null
  suggestion?: ContractSuggestion | null
}
