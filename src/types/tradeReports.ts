/*
 * Shapes for reports on trading results: by day, by week, by option type, and for recent and open
 * trades. They are independent of each other, and their amounts are `Numeric`, so convert them
 * before adding or comparing.
 */
import type { Numeric } from './api'

/** The results of all trading on one day. */
export interface DayReport {
  /** Year-month-day. */
  date: string
  dayName: string
  dateFormatted: string
  profit: Numeric
  loss: Numeric
  /**
   * The only optional figure of a day. A reader needs a fallback where it is missing.
   */
  net?: Numeric
}

export interface WeekReport {
  period: string
  netRaw: Numeric
}

export interface ExtremeDays {
  maxProfitAmount: Numeric
  maxLossAmount: Numeric
  maxProfitDateFormatted: string
  maxLossDateFormatted: string
}

export interface RunningPnlPoint {
  dayName: string
  cumulativePnl: Numeric
}

export interface TypeSplit {
  /**
   * Each side can be null on its own, so check both separately before reading `totalTrades`.
   */
  ceData: { totalTrades: Numeric } | null
  peData: { totalTrades: Numeric } | null
}

export interface TradeActivity {
  last24HoursTrades: Numeric
  last7DaysTrades: Numeric
  avgHoldTimeFormatted: string
  currentStreak: Numeric
  currentStreakType: 'win' | 'loss' | null
  largestWin: Numeric
  largestLoss: Numeric
}

export interface OpenTradesStatus {
  openTradesCount: Numeric
  totalOpenInvest: Numeric
  totalUnrealizedPnl: Numeric
  activeBotsCount: Numeric
  ceOpenTrades: Numeric
  peOpenTrades: Numeric
  avgHoldTimeFormatted: string
}
