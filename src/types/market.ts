import type { Numeric } from './api'

export type MarketKey = 'nifty_50' | 'bank_nifty' | 'nifty_fin_service' | 'nifty_mid_select' | 'sensex'

/** The live quote of an index. */
export interface MarketQuote {
  label: string
  ltp: Numeric
  netChange: Numeric
  expiryDate?: string
  expiryDaysRemaining?: number | null
  updatedAt?: string
  dayHigh?: Numeric
  dayLow?: Numeric
  dayHighAt?: string
  dayLowAt?: string
}

/** The number of open trades on one index. */
export interface MarketOpenCount {
  label: string
  count: number
  positiveCount: number
  negativeCount: number
}

export type TimeRange = '15min' | '30min' | '1hr' | '2hr' | '3hr'

export interface TimeLogPoint {
  ltp: Numeric
  time: string
  timestamp?: Numeric
}

/** The price series of an index, oldest point first. */
export interface MarketTimeLogSeries {
  label: string
  script: string
  currentLtp: Numeric
  timeLogs: TimeLogPoint[]
  updatedAt: string
}

/** A market that bots can trade. */
export interface MarketType {
  key: MarketKey
  name: string
  prefix?: string
  /** Whether the market is offered at present. */
  status?: boolean
}

/** A day on which the index markets are closed. */
export interface MarketHoliday {
  id: number | string
  name: string
  /** Year-month-day. */
  date: string
  /** Both texts are shown as the service writes them. */
  date_formatted: string
  date_formatted_full: string
  /** 0 for today. */
  days_away: number
}
