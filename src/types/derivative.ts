import type { Numeric } from './api'
import type { MarketKey } from './market'

/** An option contract, as lists and its own screen show it. Prices in rupees. */
export interface Derivative {
  id: number | string
  name: string
  /** Its trading symbol. */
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
  /** Average traded price. */
  atp?: Numeric
  todayChange?: Numeric
  todayChangePercent?: Numeric | null
  updatedAt?: string | null
}

/** An instrument as staff sees it: an index or an option contract, with the trades of all users. */
export interface StaffDerivative extends Derivative {
  /** "index", or else an option contract. */
  marketType?: string
  isExpired?: boolean
  totalTrades?: Numeric
  /** Placed by bots. */
  botTrades?: Numeric
  /** Placed by hand. */
  userTrades?: Numeric
  hasTrade?: boolean
  hasBotTrade?: boolean
  hasUserTrade?: boolean
  createdAt?: string | null
}

/** A contract in a market's list. */
export interface MarketContractRow extends Derivative {
  /** Of the signed-in user. */
  totalTrades?: Numeric
}

/** A contract among those that moved most, or that were traded most. */
export interface MarketMover {
  id: number | string
  name: string
  optionType?: string | null
  expiry?: string | null
  strikePrice?: Numeric | null
  ltp?: Numeric
  /** Change in rupees. */
  gain?: Numeric
  gainPercent?: Numeric | null
  totalTrades?: Numeric
}

/** How many of a market's contracts rose and fell. */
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
  /** "ce" or "pe", in either case. */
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

/** A trade as a mark in a market's chart. */
export interface ChartTrade {
  id: number | string
  /** Whole seconds since the epoch, or a date text. */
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

/** A market as the list of all markets tells it. */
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

/** How a contract's price has moved. */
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

/** All that is told of one contract. */
export interface DerivativeDetails {
  derivative?: Derivative | null
  tradeStats?: Partial<ContractTradeStats> | null
  analyzedData?: Partial<TrendAnalysis> | null
  suggestion?: ContractSuggestion | null
}
