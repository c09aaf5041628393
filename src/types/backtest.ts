import type { Numeric } from './api'

/** The market days and bots from which a backtest can be made. */
export interface BacktestOptions {
  /** Recorded market days, the newest first. */
  dates: { market_date: string; frames: number }[]
  bots: { id: number; name: string; active: boolean }[]
  replay_enabled?: boolean
}

/** Money in rupees, `win_rate` in percent. */
export interface BacktestResult {
  trades: number
  closed: number
  open: number
  wins: number
  losses: number
  win_rate: Numeric
  booked_pnl: Numeric
  invested: Numeric
}

export interface BacktestTrade {
  id: number
  name?: string | null
  side: string
  unit: Numeric
  invest: Numeric
  open_ltp: Numeric
  close_ltp?: Numeric | null
  is_closed: boolean
  pnl?: Numeric | null
  holding_minutes?: Numeric | null
  opened_at?: string | null
  closed_at?: string | null
}

/** A backtest: a recorded market day replayed with some of the user's bots. */
export interface BacktestRun {
  id: number
  market_date?: string | null
  bot_ids: number[]
  bots?: { id?: number; name?: string | null }[] | null
  /** 0: queued, 1: running, 2: completed. For any other status, see `status_label`. */
  status: number
  status_label: string
  progress: { percent: number; current: number; total: number }
  result?: BacktestResult | null
  duration_seconds?: Numeric | null
  /** Whether the run can be stopped. One that can't be stopped can be deleted. */
  can_stop: boolean
  errors: string[]
  /** The trades come only with a single run, not in the list. */
  trades?: BacktestTrade[]
}

export interface NewBacktest {
  market_date: string
  bot_ids: number[]
  /** The number of recorded frames between two evaluations of the bots. */
  bot_every: number
  run_bots: boolean
}
