import { Hono } from 'hono'
import type { BulkResult } from '@/types/emailCenter'
import { callOf, type Call, type Env } from '../http/context'
import { check } from '../http/refusal'
import { emailClickStats } from '../world/emailClicks'
import { emailers, emailTemplates, mailReceivers, sendMails } from '../world/mails'
import { forStaff } from './staffOnly'

const PRICE_UPDATE = 'plan_price_update'
const CHUNK = 100

/** What the mail is, as the logs call it. */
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

/** Below `/admin`. */
export const emailClickRoutes = new Hono<Env>()
  .use('/email-click-stats', forStaff)
  .get('/email-click-stats', (context) => {
    const { world, args, origin } = callOf(context)
    return context.json({ data: emailClickStats(world, args.number('days') ?? 30, origin) })
  })

/** Mails of the staff, below `/admin/email`. */
export const adminEmailRoutes = new Hono<Env>()
  .use(forStaff)
  .get('/templates', (context) => context.json({ data: emailTemplates }))
  .get('/emailers', (context) => {
    const all = emailers(callOf(context).world)
    const blacklisted = all.filter((mailer) => mailer.blacklisted).length
    const sum = (name: 'sent_today' | 'sent_7d' | 'total_sent') =>
      all.reduce((total, mailer) => total + Number(mailer[name]), 0)
    const summary = {
      ...{ total_mailers: all.length, available: all.length - blacklisted, blacklisted },
      ...{ sent_today: sum('sent_today'), sent_7d: sum('sent_7d'), total_sent: sum('total_sent') },
    }
    return context.json({ data: { emailers: all, summary } })
  })
  .post('/send', (context) => {
    const call = callOf(context)
    const person = call.world.person(call.args.number('user_id'))
    check({ user_id: !person && 'There is no such user.' })
    if (person) sendMails(call.world, [person], typeOf(call))
    return context.json({ success: true })
  })
  .post('/send-bulk', (context) => {
    const call = callOf(context)
    const receivers = mailReceivers(call.world)
    sendMails(call.world, receivers, typeOf(call))
    const data: BulkResult = {
      mode: 'queued',
      recipient_count: receivers.length,
      chunks: Math.ceil(receivers.length / CHUNK),
    }
    return context.json({ success: true, data })
  })
