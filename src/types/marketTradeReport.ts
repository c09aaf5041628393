/** The results of the trades in a period. Money in rupees, rates in percent. */
export interface ReportTotals {
  total_trades: number
  profit_trades: number
  loss_trades: number
  win_rate: number
  total_net_pnl: number
  total_profit: number
  total_loss: number
}

export interface MarketOverviewRow extends Omit<ReportTotals, 'total_net_pnl'> {
  /** "nifty", "bank_nifty", "sensex" or "fusion". Other answers name markets by a `MarketKey`. */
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

export interface DailyTimelineRow
  extends DaySplit, Omit<ReportTotals, 'total_net_pnl' | 'total_profit' | 'total_loss'> {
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
  /** In the service's own form: the time of day, a comma and the date. */
  created_at: string
}

/** How close trades came to their profit target. */
export interface TargetTotals {
  /** Trades that have reached at least that part of their target, whether they ended in profit or not. */
  target_profit_crossed: number
  target_half_profit_crossed: number
  target_quarter_profit_crossed: number
  /** Trades that have reached their whole target and still ended in a loss. */
  target_profit_crossed_but_closed_loss: number
  /** Trades that never showed a profit. */
  never_come_in_profit: number
  never_come_in_profit_rate: number
  /** Trades that were in profit at some time, although their logs don't say so. */
  profit_crossed_log_miss_count: number
  profit_crossed_log_miss_rate: number
}

/** The best and the worst single trade, and the number of trades that safe mode has closed. */
export interface TradeExtremes {
  best_trade_pnl: number
  worst_trade_pnl: number
  trade_closed_with_safe_mode: number
}

/**
 * The trades whose highest profit reached one part of their target, but not the next larger one. `not_flagged` counts
 * those whose logs don't tell of it.
 */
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
  /** The part of the target that was reached, in words. */
  category: string
}

/** A trade that never showed a profit. */
export interface NeverInProfitTrade extends Pick<
  ReportedTrade,
  'trade_id' | 'derivative_name' | 'bot_name' | 'user_name'
> {
  total_invest: number
  /** The best result that was seen while the trade was open. */
  max_registered_profit: number
  target_profit: number
  /**
   * How close `max_registered_profit` came to the smallest profit at which a bot closes a trade. At 1 it was reached.
   */
  bar_ratio?: number | null
  closed_pnl: number
}

export interface RecentTradeRow extends Pick<
  ReportedTrade,
  'trade_id' | 'created_at' | 'derivative_name' | 'bot_name' | 'user_name' | 'invested' | 'pnl'
> {
  user_id?: number
  is_live: boolean
  /** "profit" or "loss", or another word while it is still open. */
  result: string
  is_closed: boolean
}

type MarketWord = 'nifty' | 'bank_nifty' | 'sensex' | 'fusion'

/** The trades of one day, by market. */
export interface DayMarketShare extends Partial<Record<MarketWord, { trades: number; profit: number; loss: number }>> {
  date: string
}

export interface DayMarketPnl extends Record<'nifty_pnl' | 'bank_nifty_pnl' | 'sensex_pnl', number> {
  label: string
}

export interface BotShare {
  bot_id: number
  bot_name?: string
  value: number
  avg_max_registered_profit: number
  avg_closed_pnl: number
}

export interface DerivativeShare {
  derivative_id: number
  derivative_name?: string
  value: number
  avg_open_ltp: number
  avg_close_ltp: number
}

export interface NamedShare {
  name: string
  value: number
}

export interface DayPnl {
  date: string
  pnl: number
  trade_count?: number
  investment?: number
  win_rate?: number
}

/** The report "brenlo-dashboard". Any part of it may be missing. The parts about profit targets are meant for staff. */
export interface MarketTradeReport {
  summary?:
    | (Partial<ReportTotals & TargetTotals & TradeExtremes> & {
        /** Older names of `profit_trades` and `loss_trades`. */
        profitable_trades?: number
        losing_trades?: number
      })
    | null
  chartData?: {
    /** These figures take precedence over the same ones in `summary`. */
    timelineSummary?: (Partial<ReportTotals> & { period_start?: string | null; period_end?: string | null }) | null
    marketOverview?: MarketOverviewRow[] | null
    /** Oldest first. */
    sevenDayTimeline?: DailyTimelineRow[] | null
    cePeDistribution7d?: DaySplit[] | null
    investedAmount7d?: { label: string; value: number }[] | null
    /** Newest first. */
    tradeList7d?: ReportedTrade[] | null
    /** All days with trades, even if the report was asked for a shorter period. */
    pnlChartsIgnoresDateMode?: {
      dailyPnl?: DayPnl[] | null
      cumulativePnl?: { date: string; cumulative_pnl: number }[] | null
      includes_live_today?: boolean
    } | null
    tradeQuality?: Partial<Record<'target_profit' | 'target_half' | 'target_quarter', TargetBand>> | null
    /** The trades that have reached at least a quarter of their target. */
    includedTrades?: IncludedTrade[] | null
    /** The days that staff have asked for, written year-month-day. */
    tradeDateFilter?: { from: string; to: string | null } | null
    dailyMarketShare?: DayMarketShare[] | null
    dailyMarketPnl?: DayMarketPnl[] | null
    /** Newest first. The four lists below count these trades by bot, contract, market and `bar_ratio`. */
    neverComeInProfitTrades?: NeverInProfitTrade[] | null
    botBreakdown?: BotShare[] | null
    derivativeBreakdown?: DerivativeShare[] | null
    marketTypeContribution?: NamedShare[] | null
    barRatioDistribution?: NamedShare[] | null
  } | null
  /** Newest first. */
  recent_trades?: RecentTradeRow[] | null
}
