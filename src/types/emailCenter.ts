import type { Numeric } from './api'

export interface EmailTemplate {
  key: string
  name?: string | null
  description?: string | null
  /** The server's view that renders it. */
  blade_view?: string | null
  /** Proposed when the template is chosen. */
  default_subject?: string | null
  is_admin_only?: unknown
}

/** A mailer that the service sends through, and how much it has sent. */
export interface Emailer {
  name: string
  transport?: string | null
  host?: string | null
  port?: Numeric | null
  username?: string | null
  encryption?: string | null
  from_address?: string | null
  from_name?: string | null
  blacklisted?: boolean
  sent_today?: Numeric
  sent_7d?: Numeric
  total_sent?: Numeric
  last_sent_at?: string | null
}

export interface EmailerSummary {
  total_mailers: Numeric
  available: Numeric
  blacklisted: Numeric
  sent_today: Numeric
  sent_7d: Numeric
  total_sent: Numeric
}

/** What became of a mail to everybody. */
export interface BulkResult {
  /** "queued" when it leaves in batches. */
  mode?: string
  recipient_count?: Numeric
  chunks?: Numeric
}
