/** What the trades of a period came to. Money in rupees, rates in percent. */
export interface TradeTotals {
  total_trades: number
  profit_trades: number
  loss_trades: number
  win_rate: number
  total_net_pnl: number
  total_profit: number
  total_loss: number
}

export interface MarketResult extends Omit<TradeTotals, 'total_net_pnl'> {
  /** "nifty", "bank_nifty", "sensex" or "fusion": not the keys of the markets elsewhere. */
  key: string
  label: string
  total_pnl: number
}

export interface DaySplit {
  label: string
  date?: string
  ce_trades: number
  pe_trades: number
}

export interface TradingDayResult extends DaySplit, Omit<TradeTotals, 'total_net_pnl' | 'total_profit' | 'total_loss'> {
  /** Year-month-day. */
  date: string
  total_invested: number
  total_pnl: number
  cumulative_pnl: number
}

export interface ReportedTrade {
  trade_id: number
  market: string
  market_short?: string
  market_label: string
  user_id: number
  user_name: string
  bot_id: number
  bot_name: string
  derivative_name: string
  side: string
  invested: number
  pnl: number
  result: 'profit' | 'loss'
  /** In the service's own form: the time of day, a comma, the date. */
  created_at: string
}

/** The report "brenlo-dashboard". Any part of it may be missing. */
export interface BrenloDashboard {
  summary?: Partial<TradeTotals> | null
  chartData?: {
    /** Goes before the same figures in `summary`. */
    timelineSummary?: (Partial<TradeTotals> & { period_start?: string | null; period_end?: string | null }) | null
    marketOverview?: MarketResult[] | null
    /** Oldest first. */
    sevenDayTimeline?: TradingDayResult[] | null
    cePeDistribution7d?: DaySplit[] | null
    investedAmount7d?: { label: string; value: number }[] | null
    /** Newest first. */
    tradeList7d?: ReportedTrade[] | null
    /** Every day that has trades, whatever the period. */
    pnlChartsIgnoresDateMode?: {
      dailyPnl?: { date: string; pnl: number; trade_count?: number; investment?: number; win_rate?: number }[] | null
      cumulativePnl?: { date: string; cumulative_pnl: number }[] | null
      includes_live_today?: boolean
    } | null
  } | null
}
