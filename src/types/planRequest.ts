interface Named {
  name?: string
}

/** A user's claim to another plan, which staff decide. The service names people and plans in one form or in both. */
export interface PlanUpgradeRequest {
  id?: number
  user?: (Named & { id?: number }) | null
  user_id?: number
  user_name?: string | null
  /** Absent when the user held none. */
  current_plan?: Named | null
  current_plan_name?: string | null
  requested_plan?: Named | null
  requested_plan_name?: string | null
  /** "pending", "approved" or "rejected". */
  status?: string
  /** How the user paid, such as "upi". */
  payment_method?: string | null
  payment_reference?: string | null
  user_note?: string | null
  /** What staff said with their decision. */
  admin_note?: string | null
  created_at?: string
  /** When staff decided, also against it. */
  approved_at?: string | null
  approved_by_user?: Named | null
}
