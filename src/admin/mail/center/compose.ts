import { pathCall } from '@/app/pathCall'
import { answerRows } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { DAYS, isUsualDay, usualDay } from '@/shared/formats/days'
import { toNumber } from '@/shared/formats/formatters'
import type { Field } from '@/shared/forms/fields'
import type { BulkResult, Emailer, EmailerSummary, EmailTemplate } from '@/types/emailCenter'
import type { Data } from '@/types/remote/answers'

export interface EmailCompose {
  mode: 'single' | 'all'
  recipient: number | null
  template: string | null
  subject: string
  body: string
  /** The day from which a new price holds, as "2026-03-31". This and `grandfatherMonths` are for price updates only. */
  effectiveDate: string
  /** How many months the old price still holds for those who pay it now. */
  grandfatherMonths: number | null
}

export const emptyMail = (): EmailCompose => ({
  mode: 'single',
  recipient: null,
  template: null,
  subject: '',
  body: '',
  effectiveDate: '',
  grandfatherMonths: 3,
})

const PRICE_UPDATE = 'plan_price_update'
export const isPriceUpdate = ({ template }: EmailCompose) => template === PRICE_UPDATE

const required = (text: string) => [(value: unknown) => Boolean(value) || text]

export const FIELDS = {
  effectiveDate: {
    name: 'effectiveDate',
    label: 'Effective date',
    kind: 'date',
    ...DAYS,
    rules: [...required('Effective date is required'), usualDay],
  },
  grandfatherMonths: {
    name: 'grandfatherMonths',
    label: 'Grandfather months',
    kind: 'number',
    min: 1,
    rules: [(months: unknown) => toNumber(months) >= 1 || 'Minimum 1 month'],
  },
  subject: { name: 'subject', label: 'Subject', max: 255, counter: true, rules: required('Subject is required') },
  message: { name: 'body', label: 'Message', kind: 'textarea', rows: 6, rules: required('Message is required') },
  note: {
    name: 'body',
    label: 'Optional note',
    kind: 'textarea',
    rows: 4,
    hint: 'Not shown in the price-update template, but required for generic sends.',
  },
} satisfies Record<string, Field>

/** The day that a price update proposes: a week from now, as a day in UTC. */
function usualDate(now: Date): string {
  const date = new Date(now)
  date.setDate(date.getDate() + 7)
  return date.toISOString().slice(0, 10)
}

/**
 * Chooses a template for a mail. A price update brings its own subject, other templates only where none has been typed.
 */
export function withTemplate(mail: EmailCompose, key: string | null, templates: readonly EmailTemplate[], now: Date) {
  const proposed = templates.find((template) => template.key === key)?.default_subject
  const chosen = { ...mail, template: key }
  if (!isPriceUpdate(chosen)) return { ...chosen, subject: mail.subject || proposed || '' }
  const subject = proposed || 'Important: Subscription price update'
  return { ...chosen, subject, effectiveDate: usualDate(now), grandfatherMonths: 3 }
}

export function isSendable(mail: EmailCompose): boolean {
  const { mode, recipient, subject, body, effectiveDate } = mail
  const hasContent = isPriceUpdate(mail) ? isUsualDay(effectiveDate) : body
  return Boolean(subject && hasContent && (mode === 'all' || recipient !== null))
}

function contentOf(mail: EmailCompose) {
  const { template, subject, body, effectiveDate, grandfatherMonths } = mail
  const terms = { effective_date: effectiveDate, grandfather_months: grandfatherMonths }
  return { template_key: template, subject, body, ...(isPriceUpdate(mail) && terms) }
}

/** A mail to thousands may take the service a while. In milliseconds. */
const BULK_TIMEOUT = 2 * 60_000

export const sendToOne = (mail: EmailCompose) =>
  pathCall('POST /admin/email/send', { body: { user_id: mail.recipient, ...contentOf(mail) } })

export const sendToAll = (mail: EmailCompose) =>
  pathCall('POST /admin/email/send-bulk', { body: { send_to_all: true, ...contentOf(mail) }, timeout: BULK_TIMEOUT })

export function bulkText({ data }: Data<BulkResult>): string {
  const count = toNumber(data?.recipient_count)
  if (data?.mode === 'queued') return `Email queued for ${count} recipients in ${toNumber(data.chunks)} batches`
  return `Email sent to ${count} recipient${count === 1 ? '' : 's'}`
}

export const fetchTemplates = async () => answerRows(await pathCall('GET /admin/email/templates'))

export interface Emailers {
  emailers: readonly Emailer[]
  summary?: EmailerSummary | null
}

export async function fetchEmailers(): Promise<Emailers> {
  const { emailers, summary } = (await pathCall('GET /admin/email/emailers'))?.data ?? {}
  return { emailers: recordsOf(emailers), summary }
}
