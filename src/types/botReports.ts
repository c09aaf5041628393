/** A bot's result of one day, in rupees. */
export interface BotDailyReport {
  dateLabel: string
  totalProfitAndLoss: number
}

/** The day's result so far, at one time of today. */
export interface BotTimeLogPoint {
  time: string
  profit: number
}

/** The results on one weekday, or on one day of the month, summed up over all dates that fall on it. */
export interface ProfitabilityBucket {
  /** The weekday's name, or the day's number. */
  day: string | number
  dayShort: string
  totalProfitAndLoss: number
  averageProfitAndLoss: number
  /** The number of dates that were counted. */
  count: number
  profitableDays: number
  lossDays: number
  maxProfit: number | null
  maxLoss: number | null
}

/** Like `ProfitabilityBucket`, with the result on each market by the market's key. */
export interface MarketDayBucket {
  dayShort: string
  count: number
  markets?: Partial<Record<string, number>> | null
}

export interface MarketDayAnalysis {
  dayOfWeek?: MarketDayBucket[]
  monthDay?: MarketDayBucket[]
}
