import type { Numeric } from './api'

export interface EmailTemplate {
  key: string
  name?: string | null
  description?: string | null
  /** The server's template from which the mail is made. */
  blade_view?: string | null
  /** The subject that the form proposes for this template. */
  default_subject?: string | null
  is_admin_only?: unknown
}

/** A mail server that the service sends through, and how many mails it has sent. */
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

/** The result of sending a mail to all users. */
export interface BulkResult {
  /** "queued" when the mails are sent in batches. */
  mode?: string
  recipient_count?: Numeric
  chunks?: Numeric
}
