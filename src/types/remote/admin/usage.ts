import type { UiDashboardData } from '../../usage'
import type { Data } from '../answers'

/** How the client is used. */
export interface AdminUsageMethods {
  /** Its figures stand in `data` or beside it. */
  uiDashboardStats: () => UiDashboardData & Data<UiDashboardData>
}
