/*
 * Types the one request for the strategy dashboard of a period.
 */
import type { StrategyDashboardData, StrategyPeriod } from '../../strategyDashboard'
import type { Data } from '../answers'

export interface AdminStrategyMethods {
  strategyDashboard: (body: { for: StrategyPeriod }) => Data<StrategyDashboardData>
}
