/** A bot's result of one day, in rupees. */
export interface BotDailyReport {
  dateLabel: string
  totalProfitAndLoss: number
}

/** Today's running result at one time. */
export interface BotTimeLogPoint {
  time: string
  profit: number
}

/** A weekday, or a day of the month, over all the days that fall on it. */
export interface ProfitabilityBucket {
  /** The weekday's name, or the day's number. */
  day: string | number
  dayShort: string
  totalProfitAndLoss: number
  averageProfitAndLoss: number
  /** Days counted. */
  count: number
  profitableDays: number
  lossDays: number
  maxProfit: number | null
  maxLoss: number | null
}

/** The same by market: the P&L of each that was traded, by its key. */
export interface MarketDayBucket {
  dayShort: string
  count: number
  markets?: Partial<Record<string, number>> | null
}

export interface MarketDayAnalysis {
  dayOfWeek?: MarketDayBucket[]
  monthDay?: MarketDayBucket[]
}
