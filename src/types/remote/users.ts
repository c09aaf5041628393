import type { ActionAnswer } from '../api'
import type { MarketHoliday, MarketTimeLogSeries, TimeRange } from '../market'
import type { PlanAnswer } from '../plan'
import type { AccountSnapshot } from '../snapshot'
import type { Data } from './answers'

interface HolidayAnswer {
  is_today_holiday?: boolean
  data?: MarketHoliday[] | { data?: MarketHoliday[] } | null
}

/** Requests for the data of the signed-in user. */
export interface UsersMethods {
  getDashboard: (body?: { for?: 'today' }) => Data<AccountSnapshot | Data<AccountSnapshot>>
  getPlan: () => Data<PlanAnswer>
  /** The series are listed by their names, in `data` or in another `data` within. */
  getMarketIndexTimeLogs: (body: { data: { timeRange: TimeRange } }) => Data<Record<string, MarketTimeLogSeries>>
  getNextMarketHolidays: (body: { data: object }) => HolidayAnswer
  getUiTourState: () => Data<{ tours?: unknown }>
  markUiTourSeen: (body: { data: { tour_key: string; status: string } }) => ActionAnswer
}
