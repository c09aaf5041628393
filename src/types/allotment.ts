import type { Numeric } from './api'

/** A user whose bots run on an enterprise machine. */
export interface AllottedUser {
  id: number
  user_id: number
  user?: { name?: string | null; email?: string | null; telegram_id?: Numeric | null } | null
  is_demo?: boolean
  bots_count?: Numeric
  allotted_at?: string | null
}

export interface AllottedUsers {
  allotted_users?: AllottedUser[]
  total_bots?: Numeric
}
