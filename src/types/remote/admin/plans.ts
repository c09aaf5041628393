import type { ActionAnswer, Numeric } from '../../api'
import type { PlanLimits, PlanList } from '../../plan'
import type { PlanUpgradeRequest } from '../../planRequest'
import type { PlanPurchase, PlanStats } from '../../revenue'
import type { Data, Paged } from '../answers'

/** The settings of a subscription plan. Without `limit`, the plan has no limits for bot settings. */
export interface PlanSettings {
  name: string
  cost: number
  validityInDays: number
  /** Null for any number of bots. */
  maxBotLimit: number | null
  isLiveAllowed: boolean
  /** Whether users can buy the plan. */
  status: boolean
  limit?: PlanLimits
}

/**
 * The result of changing a plan. For a new price, the service replaces the plan by another one and tells its
 * subscribers.
 */
export interface PlanUpdate {
  subscribers_notified?: Numeric | null
  creem?: { product_id?: string | null; old_product_renamed?: boolean } | null
}

type Decide = (body: { data: { id: number; admin_note?: string } }) => ActionAnswer

/** Requests of the staff about subscription plans, and about the users who want another one. */
export interface AdminPlanMethods {
  adminPlansList: () => Data<PlanList>
  createPlan: (body: { data: PlanSettings }) => ActionAnswer
  /** The status can also be sent alone. */
  updatePlan: (body: { data: { id: number } & (PlanSettings | { status: boolean }) }) => Data<PlanUpdate>
  /** A plan with subscribers is not deleted but only deactivated. The message says which of the two was done. */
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
