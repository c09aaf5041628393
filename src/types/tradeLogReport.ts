/*
 * Describes one report about logged trades: `TradeLogAnalysisReport` is the root, and the other
 * shapes are its sections or the rows of its lists. Nearly all figures pass through `Count` or
 * `Counts`, so a reader has to deal with null, and mostly with missing values too, before
 * calculating. Sections can be absent as a whole, independently of each other. These are types
 * only, so nothing here checks an answer at run time.
 */
import type { Numeric } from './api'

/**
 * Covers null but not a missing field. A field that may be left out adds its own `?`.
 */
type Count = Numeric | null

export interface MarketTypeBreakdown {
  bot_type_key: string
  bot_type?: string
  trade_count?: Count
  win_rate?: Count
  profitable_count?: Count
  loss_count?: Count
  total_pnl?: Count
}

/** How often a condition was met, and how often not, when trades were closed. */
export interface CloseConditionStat {
  condition: string
  met?: Count
  not_met?: Count
  met_ratio?: Count
}

export interface ConfigSuggestion {
  severity?: string
  message?: string
  action?: string
}

/** A trade, and which events were logged for it. */
export interface TradeLogDetail {
  /**
   * The only field that is sure to be there, so it is the one to identify a row by. It can be a
   * number or a string, so 7 and "7" are not equal under `===`.
   */
  trade_id: number | string
  script?: string | null
  derivative_name?: string | null
  user_id?: number | string | null
  user_name?: string | null
  bot_id?: number | string | null
  bot_name?: string | null
  type?: string | null
  open_ltp?: Count
  close_ltp?: Count
  pnl?: Count
  is_closed?: boolean
  has_open_log?: boolean
  has_close_log?: boolean
  log_count?: Count
}

/**
 * Turns a list of names into optional figures: `Counts<'up' | 'down'>` is `{ up?: Count; down?:
 * Count }`.
 */
type Counts<Name extends string> = Partial<Record<Name, Count>>

export interface LogContentInsights {
  open_logs_analyzed?: Count
  entry_trends?: { distribution?: Counts<'up' | 'down' | 'flat'> | null; dominant?: string | null } | null
  entry_market?: Counts<'avg_fluctuation_units' | 'avg_net_change' | 'ce_entries' | 'pe_entries'> | null
  entry_option_metrics?: Counts<
    | 'avg_strike_diff_points'
    | 'avg_strike_diff_pct'
    | 'avg_expiry_in_days'
    | 'min_expiry_in_days'
    | 'max_expiry_in_days'
  > | null
  /**
   * `Counts` can type figures only, so the two lists are joined on with `&`. The outer null
   * applies to figures and lists together.
   */
  close_analysis?:
    | (Counts<
        | 'profit_closes'
        | 'loss_closes'
        | 'profit_closes_where_market_up'
        | 'profit_closes_where_market_down'
        | 'loss_closes_where_market_up'
        | 'loss_closes_where_market_down'
      > & {
        top_profit_close_conditions?: CloseConditionStat[] | null
        top_loss_close_conditions?: CloseConditionStat[] | null
      })
    | null
  event_timeline?: Counts<
    | 'hit_half_profit'
    | 'hit_target_profit'
    | 'hit_bot_half_target'
    | 'hit_bot_target'
    | 'reached_first_loss'
    | 'losing_profit_events'
    | 'safe_mode_closes'
  > | null
  profit_to_loss_reversals?: Counts<'trades_in_profit_then_closed_loss'> | null
  /**
   * With `string` as the name, any key compiles, even a misspelt one. Reading an unknown key gives
   * undefined.
   */
  event_type_counts?: Counts<string> | null
}

/** A report on how completely trades were logged, and on their results. */
export interface TradeLogAnalysisReport {
  /**
   * The three totals must be present but may be null, while the sections after them may also be
   * missing.
   */
  total_trades: Count
  total_open_trades: Count
  total_closed_trades: Count
  log_analysis?:
    | (Counts<
        | 'total_trades'
        | 'with_open_log'
        | 'with_close_log'
        | 'with_both_logs'
        | 'without_open_log'
        | 'without_close_log'
        | 'closed_trades_without_close_log'
        | 'open_trades_without_open_log'
        | 'log_completeness_pct'
      > & { details?: TradeLogDetail[] | null })
    | null
  profit_loss_summary?:
    | (Counts<
        | 'net_pnl'
        | 'total_profit'
        | 'total_loss'
        | 'win_rate'
        | 'total_closed_trades'
        | 'profitable_trades'
        | 'loss_trades'
        | 'roi_percent'
        | 'average_profit_per_win'
        | 'average_loss_per_loss'
      > & { by_bot_type?: MarketTypeBreakdown[] | null })
    | null
  log_content_insights?: LogContentInsights | null
  suggestions?: ConfigSuggestion[] | null
}
