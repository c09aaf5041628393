/** A mail that the service sent to a user. */
export interface EmailLogEntry {
  id: number | string
  user_id: number | string
  user?: { name?: string | null; email?: string | null } | null
  /** Such as "daily_report". */
  type: string
  /** What day it is about. */
  reference_date?: string | null
  /** "sent", "failed", or how far it has come. */
  status: string
  sent_at?: string | null
  created_at?: string | null
}
