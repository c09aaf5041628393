interface Named {
  name?: string
}

/**
 * A user's request for another plan, which staff decide. Names come in the records of people and plans, beside them, or
 * in both places.
 */
export interface PlanUpgradeRequest {
  id?: number
  user?: (Named & { id?: number }) | null
  user_id?: number
  user_name?: string | null
  /** Missing if the user had no plan. */
  current_plan?: Named | null
  current_plan_name?: string | null
  requested_plan?: Named | null
  requested_plan_name?: string | null
  /** "pending", "approved" or "rejected". */
  status?: string
  /** The way in which the user paid, such as "upi". */
  payment_method?: string | null
  payment_reference?: string | null
  user_note?: string | null
  /** The note that staff have added to their decision. */
  admin_note?: string | null
  created_at?: string
  /** The time of the decision, even if the request was rejected. */
  approved_at?: string | null
  approved_by_user?: Named | null
}
