import { like, rowsLike, type ReportAnswer } from './reportAnswer'

const DAY = { pnl: 0, date: '' }

const SUMMARY = {
  total_days: 0,
  profitable_days: 0,
  loss_days: 0,
  total_pnl: 0,
  total_investment: 0,
  avg_daily_pnl: 0,
  win_rate: 0,
  profit_factor: 0,
  current_streak: 0,
  current_streak_type: '',
  avg_profit_on_win_days: 0,
  avg_loss_on_loss_days: 0,
}

/** Reads the result of each day and the running total up to it: two lists of the same days. */
export const readDailyPnl = ({ summary, chartData }: ReportAnswer) => ({
  summary: {
    ...like(SUMMARY, summary),
    best_day: like(DAY, summary.best_day),
    worst_day: like(DAY, summary.worst_day),
  },
  days: rowsLike({ ...DAY, trade_count: 0, investment: 0 }, chartData.dailyPnl),
  sums: rowsLike({ date: '', cumulative_pnl: 0 }, chartData.cumulativePnl),
})

export type DailyPnl = ReturnType<typeof readDailyPnl>

/** Counts the days that closed in profit and those that closed in loss. */
export const daysByResult = (days: readonly { pnl: number }[]) => ({
  wins: days.filter(({ pnl }) => pnl > 0).length,
  losses: days.filter(({ pnl }) => pnl < 0).length,
})
