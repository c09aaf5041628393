import type { ClickedCampaign, EmailClick, EmailClickStats } from '@/types/emailClicks'
import { dayNumber, dayText, isoText, startOfDay, weekday } from './calendar'
import { groupBy } from './groupBy'
import type { Person } from './people'
import { chance, pick } from './random'
import { AGENTS } from './visits/visits'
import type { World } from './world'

interface Campaign {
  key: string
  name: string
  /** The mail leaves on each day whose number this divides. */
  every: number
  /** How many users get the mail each time. */
  receivers: number
  /** The share of receivers who click a link. */
  answer: number
  links: readonly (readonly [action: string, name: string, path: string])[]
  /** Whether nobody has counted the sent mails. */
  isUncounted?: boolean
}

const CAMPAIGNS: readonly Campaign[] = [
  {
    key: 'daily_report',
    name: 'Daily report',
    every: 1,
    receivers: 60,
    answer: 0.16,
    links: [
      ['open_report', 'Open report', '/reports/daily-pnl'],
      ['open_trades', 'See trades', '/trades'],
      ['open_bots', 'Tune bots', '/bots'],
    ],
  },
  {
    key: 'weekly_digest',
    name: 'Weekly digest',
    every: 7,
    receivers: 420,
    answer: 0.12,
    links: [
      ['read_more', 'Read more', '/blog'],
      ['open_dashboard', 'Open dashboard', '/dashboard'],
    ],
  },
  {
    key: 'broker_reminder',
    name: 'Broker reminder',
    every: 2,
    receivers: 24,
    answer: 0.3,
    links: [['connect_broker', 'Connect broker', '/profile']],
  },
  {
    key: 'plan_offer',
    name: 'Plan offer',
    every: 30,
    receivers: 900,
    answer: 0.035,
    links: [
      ['see_plans', 'See plans', '/account/plan-upgrade'],
      ['ask_support', 'Ask support', '/support'],
    ],
  },
  {
    key: 'first_steps',
    name: 'First steps',
    every: 3,
    receivers: 18,
    answer: 0.22,
    links: [
      ['finish_setup', 'Finish setup', '/dashboard'],
      ['read_faq', 'Read the FAQ', '/faq'],
    ],
  },
  {
    key: 'feature_news',
    name: 'Feature news',
    every: 14,
    receivers: 300,
    answer: 0.04,
    links: [['see_feature', 'See what is new', '/documentation']],
  },
  {
    key: 'password_help',
    name: 'Password help',
    every: 5,
    receivers: 6,
    answer: 0.6,
    isUncounted: true,
    links: [['reset_password', 'Reset password', '']],
  },
]

interface Mail {
  campaign: Campaign
  to: Person
  at: number
}

interface Click extends Mail {
  link: Campaign['links'][number]
  agent: string
}

const HISTORY_DAYS = 190
const MINUTE = 60_000
const LATE_AFTERNOON = 16 * 60 * MINUTE

/** The mails of the last half year and the clicks on their links, oldest first. */
function followedMails(world: World): { mails: Mail[]; clicks: Click[] } {
  const now = world.now()
  const people = [...world.people, ...world.crowd()]
  const mails: Mail[] = []
  const clicks: Click[] = []
  for (let day = dayNumber(now) - HISTORY_DAYS + 1; day <= dayNumber(now); day++) {
    for (const [place, campaign] of CAMPAIGNS.entries()) {
      const at = startOfDay(day) + LATE_AFTERNOON
      if (day % campaign.every || at > now) continue
      for (let one = 0; one < campaign.receivers; one++) {
        const draw = (what: number) => chance(world.seed, day, place, one, what)
        // The power makes some users get, and follow, many more mails than others.
        const mail = { campaign, to: pick(draw(0) ** 3, people), at }
        mails.push(mail)
        // Most users click soon, some only days later.
        const clickedAt = at + draw(2) ** 4 * 4_000 * MINUTE
        if (draw(1) > campaign.answer || clickedAt > now) continue
        const link = pick(draw(3) ** 1.7, campaign.links)
        clicks.push({ ...mail, at: clickedAt, link, agent: pick(draw(4), AGENTS) })
      }
    }
  }
  clicks.sort((one, other) => one.at - other.at)
  return { mails, clicks }
}

const usersIn = (mails: readonly Mail[]) => new Set(mails.map(({ to }) => to.id)).size
const percent = (part: number, whole: number) => Math.round((part / whole) * 1000) / 10
const lastOf = (clicks: readonly Click[]) => isoText(clicks.at(-1)?.at ?? 0)

function campaignOf(campaign: Campaign, clicks: Click[], mails: Mail[], total: number): ClickedCampaign {
  const own = mails.filter((mail) => mail.campaign === campaign)
  const recipients = usersIn(own)
  const isCounted = !campaign.isUncounted && recipients > 0
  return {
    key: campaign.key,
    name: campaign.name,
    clicks: clicks.length,
    users: usersIn(clicks),
    share: percent(clicks.length, total),
    sent: isCounted ? own.length : null,
    recipients: isCounted ? recipients : null,
    click_rate: isCounted ? Math.min(100, percent(usersIn(clicks), recipients)) : null,
    last_clicked_at: lastOf(clicks),
    actions: groupBy(clicks, ({ link }) => link).map(([[action, name], followed]) => ({
      action,
      name,
      clicks: followed.length,
      users: usersIn(followed),
    })),
  }
}

const toClick = ({ campaign, to, at, link, agent }: Click, id: number, origin: string): EmailClick => ({
  id,
  occurred_at: isoText(at),
  user_name: to.name,
  user_email: to.email,
  campaign_name: campaign.name,
  action_name: link[1],
  target_url: link[2] && origin + link[2],
  user_agent: agent,
})

const RECENT = 60
const TOP = 10

/** Statistics of clicks. All figures are counted from the same clicks, so that the sums agree. */
export function emailClickStats(world: World, days: number, origin: string): EmailClickStats {
  const { mails, clicks } = followedMails(world)
  const today = dayNumber(world.now())
  const since = <One extends Mail>(all: One[], day: number) => all.filter(({ at }) => dayNumber(at) >= day)
  const first = today - days + 1
  const period = since(clicks, first)
  const before = since(clicks, first - days).length - period.length
  const byMost = <Row>([, one]: [unknown, Row[]], [, other]: [unknown, Row[]]) => other.length - one.length
  const on = (day: number) => period.filter(({ at }) => dayNumber(at) === day)
  const hourOf = ({ at }: Click) => Math.floor((at - startOfDay(dayNumber(at))) / (60 * MINUTE))
  return {
    summary: {
      total: clicks.length,
      unique_users: usersIn(clicks),
      campaigns: CAMPAIGNS.length,
      period: period.length,
      period_unique_users: usersIn(period),
      change_percent: before ? percent(period.length - before, before) : null,
      today: on(today).length,
      this_week: since(clicks, today - ((weekday(today) + 6) % 7)).length,
      this_month: since(clicks, today - Number(dayText(today).slice(8)) + 1).length,
    },
    daily_trend: Array.from({ length: days }, (_, place) => {
      const own = on(first + place)
      return { date: dayText(first + place), clicks: own.length, users: usersIn(own) }
    }),
    hourly_trend: Array.from({ length: 24 }, (_, hour) => ({
      hour,
      clicks: period.filter((click) => hourOf(click) === hour).length,
    })),
    campaigns: groupBy(period, ({ campaign }) => campaign)
      .sort(byMost)
      .map(([campaign, own]) => campaignOf(campaign, own, since(mails, first), period.length)),
    top_users: groupBy(period, ({ to }) => to)
      .sort(byMost)
      .slice(0, TOP)
      .map(([{ id, name, email }, own]) => ({
        user_id: id,
        name,
        email,
        clicks: own.length,
        last_clicked_at: lastOf(own),
        actions: new Set(own.map(({ link }) => link)).size,
      })),
    recent: clicks
      .map((click, place) => toClick(click, place + 1, origin))
      .slice(-RECENT)
      .reverse(),
  }
}
