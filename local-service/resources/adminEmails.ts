import type { BulkResult } from '@/types/emailCenter'
import type { MailPaths } from '@/types/remote/paths/mail'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check } from '../http/refusal'
import { emailClickStats } from '../world/emailClicks'
import { emailers, emailTemplates, mailReceivers, sendMails } from '../world/mails'

const PRICE_UPDATE = 'plan_price_update'
const CHUNK = 100

/** The mail's type, as the mail logs name it. */
function typeOf({ args }: Call): string {
  const key = args.text('template_key')
  check({
    subject: !args.text('subject') && 'The subject is missing.',
    body: key !== PRICE_UPDATE && !args.text('body') && 'The message is missing.',
    template_key:
      key !== null && !emailTemplates.some((template) => template.key === key) && 'There is no such template.',
    effective_date: key === PRICE_UPDATE && !args.text('effective_date') && 'The effective date is missing.',
  })
  return key ?? 'staff_mail'
}

/** Mails that the staff send, and the clicks on links in all mails. */
export const mailPaths: ServesPaths<keyof MailPaths> = {
  'GET /admin/email/templates': () => ({ data: emailTemplates }),
  'GET /admin/email/emailers': ({ world }) => {
    const all = emailers(world)
    const blacklisted = all.filter((mailer) => mailer.blacklisted).length
    const sum = (name: 'sent_today' | 'sent_7d' | 'total_sent') =>
      all.reduce((total, mailer) => total + Number(mailer[name]), 0)
    const summary = {
      total_mailers: all.length,
      available: all.length - blacklisted,
      blacklisted,
      sent_today: sum('sent_today'),
      sent_7d: sum('sent_7d'),
      total_sent: sum('total_sent'),
    }
    return { data: { emailers: all, summary } }
  },
  'POST /admin/email/send': (call) => {
    const person = call.world.person(call.args.number('user_id'))
    check({ user_id: !person && 'There is no such user.' })
    if (person) sendMails(call.world, [person], typeOf(call))
    return { success: true }
  },
  'POST /admin/email/send-bulk': (call) => {
    const receivers = mailReceivers(call.world)
    sendMails(call.world, receivers, typeOf(call))
    const data: BulkResult = {
      mode: 'queued',
      recipient_count: receivers.length,
      chunks: Math.ceil(receivers.length / CHUNK),
    }
    return { success: true, data }
  },
  'GET /admin/email-click-stats': ({ world, args, origin }) => ({
    data: emailClickStats(world, args.number('days') ?? 30, origin),
  }),
}
