import type { EmailTemplate, Emailer } from '@/types/emailCenter'
import { dayNumber, isoText } from './calendar'
import { emailLogs } from './emailLogs'
import type { Person } from './people'
import { turn } from './random'
import type { World } from './world'

/** A mail that staff have sent. */
export interface SentMail {
  id: number
  to: Pick<Person, 'id' | 'name' | 'email'>
  /** The mail's type in the logs. */
  type: string
  at: number
}

export const emailTemplates: EmailTemplate[] = [
  {
    key: 'plan_price_update',
    name: 'Subscription price update',
    description: 'Tells subscribers of a new price and from when it holds.',
    blade_view: 'emails.plans.price-update',
    default_subject: 'Important: Your subscription price is changing',
    is_admin_only: true,
  },
  {
    key: 'service_notice',
    name: 'Service notice',
    description: 'Planned work, outages and what follows from them.',
    blade_view: 'emails.notices.service',
    default_subject: 'A note about your Orvix Bot service',
    is_admin_only: false,
  },
  {
    key: 'broker_reminder',
    name: 'Broker reminder',
    description: 'Asks to renew the connection to the broker.',
    blade_view: 'emails.brokers.reminder',
    default_subject: 'Your broker connection needs you',
    is_admin_only: false,
  },
  { key: 'plain_letter', name: 'Plain letter', description: null, blade_view: 'emails.plain', is_admin_only: false },
]

type Settings = Omit<Emailer, 'sent_today' | 'sent_7d' | 'total_sent' | 'last_sent_at'>

const common = { transport: 'smtp', port: 587, encryption: 'tls', from_name: 'Orvix Bot' }
const working: Settings[] = [
  {
    ...common,
    name: 'primary',
    host: 'smtp.orvixbot.example',
    username: 'primary@orvixbot.example',
    from_address: 'hello@orvixbot.example',
  },
  {
    ...common,
    name: 'reports',
    host: 'smtp.reports.example',
    username: 'reports@orvixbot.example',
    from_address: 'reports@orvixbot.example',
  },
]
const blacklisted: Settings = {
  ...common,
  name: 'former',
  host: 'smtp.former.example',
  username: 'former@orvixbot.example',
  from_address: 'news@orvixbot.example',
  from_name: null,
  blacklisted: true,
}

/** The mailers. How much each has sent follows from the log of all mails. */
export function emailers(world: World): Emailer[] {
  const today = dayNumber(world.now())
  const sent = emailLogs(world)
    .filter(({ status }) => status === 'sent')
    .map(({ id, sent_at }) => ({ by: turn(Number(id), working).name, at: Date.parse(sent_at ?? '') }))
  return [...working, blacklisted].map((mailer) => {
    const times = sent.filter(({ by }) => by === mailer.name).map(({ at }) => at)
    const within = (days: number) => times.filter((at) => dayNumber(at) > today - days).length
    const last = times.reduce((latest, at) => Math.max(latest, at), 0)
    return {
      blacklisted: false,
      ...mailer,
      sent_today: within(1),
      sent_7d: within(7),
      total_sent: times.length,
      last_sent_at: last ? isoText(last) : null,
    }
  })
}

/** The users who can receive mail. */
export const mailReceivers = (world: World) =>
  [...world.people, ...world.crowd()].filter(({ locked, email }) => !locked && email.includes('@'))

export function sendMails(world: World, people: readonly Person[], type: string): void {
  const at = world.now()
  const mails = people.map(({ id, name, email }) => ({ id: world.nextId(), to: { id, name, email }, type, at }))
  world.sentMails.unshift(...mails)
}
