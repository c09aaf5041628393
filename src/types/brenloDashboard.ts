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

/** How far trades came towards their profit target. */
export interface TargetTotals {
  /** Trades that never showed a profit. */
  never_come_in_profit: number
  never_come_in_profit_rate: number
  /** Trades that did, though their logs don't tell. */
  profit_crossed_log_miss_count: number
  profit_crossed_log_miss_rate: number
}

/** The trades whose best moment lay in one band of their target. */
export interface TargetBand {
  crossed: number
  not_flagged: number
  not_flagged_in_profit: number
  not_flagged_in_loss: number
  not_flagged_rate: number
  not_flagged_loss_rate: number
}

export interface IncludedTrade extends Pick<
  ReportedTrade,
  'trade_id' | 'market' | 'user_id' | 'user_name' | 'bot_id' | 'bot_name' | 'derivative_name' | 'pnl' | 'created_at'
> {
  target_crossed: 'profit' | 'half' | 'quarter'
  /** The band in words. */
  category: string
}

/** The report "brenlo-dashboard". Any part of it may be missing; what tells of profit targets is for staff. */
export interface BrenloDashboard {
  summary?: Partial<TradeTotals & TargetTotals> | null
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
    tradeQuality?: Partial<Record<'target_profit' | 'target_half' | 'target_quarter', TargetBand>> | null
    /** The trades that reached at least a quarter of their target. */
    includedTrades?: IncludedTrade[] | null
    /** The days that staff asked for, year-month-day. */
    tradeDateFilter?: { from: string; to: string | null } | null
  } | null
}
