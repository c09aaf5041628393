import type { ProfitableDaysBot, SafeModeSpikes } from '../../fleet'
import type { PlanPurchaseSeries } from '../../revenue'
import type {
  DayReport,
  ExtremeDays,
  OpenTradesStatus,
  RunningPnlPoint,
  TradeActivity,
  TypeSplit,
  WeekReport,
} from '../../tradeReports'
import type { Data } from '../answers'

interface Days {
  days: number
}

/** Requests for the results of all trading and of the bots, and for the sales of plans. */
export interface AdminReportMethods {
  dailyReports: (body: Days | { data: Days }) => Data<{ reports?: DayReport[] }>
  weeklyReports: (body: { weeks: number }) => Data<{ reports?: WeekReport[] }>
  maxProfitLossDays: (body: Days) => Data<ExtremeDays>
  /** The points are in another `data` within. */
  cumulativePnl: (body: Days) => Data<{ data?: RunningPnlPoint[] }>
  cePeTypeWisePnl: () => Data<TypeSplit>
  tradeActivityMetrics: () => Data<TradeActivity>
  currentOpenTradesStatus: () => Data<OpenTradesStatus>
  safeModeSpikes: (body: { data: Days }) => Data<SafeModeSpikes>
  mostProfitableDaysBots: (body: { data: { limit: number } }) => Data<{ bots?: ProfitableDaysBot[] }>
  adminPlansPurchaseGraph: (body: Days) => Data<PlanPurchaseSeries>
}
