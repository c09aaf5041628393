import type { UiDashboardData } from '../../usage'
import type { Data } from '../answers'

/** Requests about how people use the client. */
export interface AdminUsageMethods {
  /** The figures are in `data` or beside it. */
  uiDashboardStats: () => UiDashboardData & Data<UiDashboardData>
}
