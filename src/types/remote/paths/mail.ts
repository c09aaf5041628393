import type { ActionAnswer } from '../../api'
import type { EmailClickStats } from '../../emailClicks'
import type { BulkResult, Emailer, EmailerSummary, EmailTemplate } from '../../emailCenter'
import type { Data } from '../answers'

interface MailContent {
  template_key: string | null
  subject: string
  body: string
  /** This and the next field are needed only for the mail about a price update. */
  effective_date?: string
  grandfather_months?: number | null
}

/** Requests about mails that staff send, and about the clicks on links in all mails. */
export interface MailPaths {
  'GET /admin/email/templates': () => Data<EmailTemplate[]>
  'GET /admin/email/emailers': () => Data<{ emailers?: Emailer[]; summary?: EmailerSummary | null }>
  'POST /admin/email/send': (mail: MailContent & { user_id: number | null }) => ActionAnswer
  'POST /admin/email/send-bulk': (mail: MailContent & { send_to_all: true }) => Data<BulkResult>
  'GET /admin/email-click-stats': (query: { days: number }) => Data<EmailClickStats>
}
