import type { ActionAnswer, Numeric } from '../../api'
import type { PlanLimits, PlanList } from '../../plan'
import type { PlanUpgradeRequest } from '../../planRequest'
import type { PlanPurchase, PlanStats } from '../../revenue'
import type { Data, Paged } from '../answers'

/** What staff set of a plan. Without `limit` it has none. */
export interface PlanSettings {
  name: string
  cost: number
  validityInDays: number
  /** null: as many as one likes. */
  maxBotLimit: number | null
  isLiveAllowed: boolean
  /** Whether it can be taken. */
  status: boolean
  limit?: PlanLimits
}

/** What came of a change. At a new price another plan takes this one's place, and its subscribers are told. */
export interface PlanUpdate {
  subscribers_notified?: Numeric | null
  creem?: { product_id?: string | null; old_product_renamed?: boolean } | null
}

type Decide = (body: { data: { id: number; admin_note?: string } }) => ActionAnswer

/** The plans that are sold, and who wants which. */
export interface AdminPlanMethods {
  adminPlansList: () => Data<PlanList>
  createPlan: (body: { data: PlanSettings }) => ActionAnswer
  /** The status can be changed alone. */
  updatePlan: (body: { data: { id: number } & (PlanSettings | { status: boolean }) }) => Data<PlanUpdate>
  /** A plan that somebody holds is only taken off the market; the message tells. */
  deletePlan: (body: { data: { id: number } }) => Data<{ message?: string }>
  adminPlansStats: () => Data<Partial<PlanStats>>
  adminRecentPlanPurchases: (body: { limit: number }) => Data<PlanPurchase[]>
  quickAssignPlan: (body: { data: { userId: Numeric; planId: number } }) => ActionAnswer
  adminPlansSyncProvider: (body: {
    data: { provider: string; push: boolean; pull: boolean; dry_run: boolean }
  }) => Data<{ result?: { created_on_provider?: Numeric } }>
  listPlanUpgradeRequests: (body: { per_page: number; page: number; status?: string }) => Paged<PlanUpgradeRequest>
  approvePlanUpgradeRequest: Decide
  rejectPlanUpgradeRequest: Decide
}
