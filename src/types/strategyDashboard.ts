interface TradeCounts {
  totalTrades: number
  profitTrades: number
  lossTrades: number
  breakevenTrades: number
}

interface TradeResults extends TradeCounts {
  /** In percent. */
  winRate: number
  totalProfit: number
  totalLoss: number
  totalPnl: number
  totalBots: number
  totalUsers: number
}

export interface StrategyMarketBreakdown extends Omit<TradeCounts, 'breakevenTrades'> {
  marketId: number
  marketName: string
  totalPnl: number
}

export interface StrategyPerformance extends TradeResults {
  id: number
  name: string
  avgPnlPerTrade: number
  marketBreakdown?: StrategyMarketBreakdown[]
}

/** The results of all active strategies together. */
export interface StrategySummary extends TradeResults {
  totalStrategies: number
  inactiveStrategies: number
  totalInvest: number
}

export interface StrategyPoint {
  x: string
  y: number
}

export interface StrategyChartData {
  pnlByStrategy: StrategyPoint[]
  winRateByStrategy: StrategyPoint[]
  /** The number of trades on each market. */
  marketDistribution: StrategyPoint[]
}

/** The results of the strategies that bots have run. Any part may be missing. */
export interface StrategyDashboardData {
  strategies?: StrategyPerformance[] | null
  /** Strategies without a trade in the period. */
  inactiveStrategies?: StrategyPerformance[] | null
  summary?: Partial<StrategySummary> | null
  chartData?: Partial<StrategyChartData> | null
}

/** Null stands for all time. */
export type StrategyPeriod = 'today' | 'yesterday' | null
