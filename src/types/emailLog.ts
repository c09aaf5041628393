/** A mail that the service sent to a user. */
export interface EmailLogEntry {
  id: number | string
  user_id: number | string
  user?: { name?: string | null; email?: string | null } | null
  /** Such as "daily_report". */
  type: string
  /** The day that the mail is about. */
  reference_date?: string | null
  /** "sent" or "failed" in the end, another word before. */
  status: string
  sent_at?: string | null
  created_at?: string | null
}
