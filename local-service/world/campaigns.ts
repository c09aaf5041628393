import type { Campaign, CampaignForm, CampaignLog } from '@/types/campaign'
import { isoText } from './calendar'
import type { Person } from './people'
import { chance } from './random'
import type { World } from './world'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
/** Milliseconds between two messages. */
const PACE = 40
const FAILS = 0.02
/** How many runs of a repeated campaign are kept. */
const KEPT_RUNS = 3

export interface CampaignRecord extends CampaignForm {
  id: number
  creatorId: number
  /** The time of the last save, from which the runs are counted. */
  savedAt: number
  /** The time of the last pause; null once the campaign is resumed. */
  pausedAt: number | null
  /** Milliseconds for which the campaign has been paused since it was saved. */
  rested: number
  /** Deliveries before the last save, latest first. */
  delivered: readonly CampaignLog[]
}

/** Tells for each audience whether a person belongs to it. */
const AUDIENCES: Record<string, (world: World, person: Person) => boolean> = {
  all_users: () => true,
  all_valid_users: (_, { locked }) => !locked,
  active_users: (_, { last_login_at, locked }) => Boolean(last_login_at) && !locked,
  approved_users: (_, { approval }) => approval === 'approved',
  paid_subscribers: (_, { plan }) => Number(plan?.cost) > 0,
  users_with_active_bots: ({ bots }, { id }) => bots.some(({ userId, status }) => userId === id && status),
  users_without_bots: ({ bots }, { id }) => !bots.some(({ userId }) => userId === id),
  onboarding_incomplete: ({ bots }, { id }) => !bots.some(({ userId }) => userId === id),
  bot_not_configured: ({ bots }, { id }) => !bots.some(({ userId, status }) => userId === id && status),
  all_telegram: (_, { telegram_id }) => Boolean(telegram_id),
}

export const everybody = (world: World): Person[] => [...world.people, ...world.crowd()]

function recipientsOf(world: World, { target_type, user_ids }: CampaignRecord): Person[] {
  if (target_type === 'specific_users') return user_ids.flatMap((id) => world.person(id) ?? [])
  const isMeant = AUDIENCES[target_type] ?? (() => false)
  return everybody(world).filter((person) => isMeant(world, person))
}

const UNITS = { minutes: MINUTE, hours: HOUR, days: DAY }
const STEPS: Partial<Record<CampaignForm['schedule_type'], number>> = {
  hourly: HOUR,
  daily: DAY,
  weekly: 7 * DAY,
  monthly: 30 * DAY,
  custom: DAY,
}

/** The times at which the campaign has begun to go out, oldest first. */
function runsOf(campaign: CampaignRecord, now: number): number[] {
  if (campaign.status === 'draft') return []
  if (campaign.schedule_type === 'once') {
    // A campaign whose time has passed goes out at once.
    const at = Math.max(campaign.savedAt, Date.parse(campaign.scheduled_at ?? ''))
    return at <= now ? [at] : []
  }
  const interval = Math.max(1, Number(campaign.interval_value) || 1) * UNITS[campaign.interval_unit]
  const step = STEPS[campaign.schedule_type] ?? interval
  const count = Math.floor((now - campaign.savedAt) / step)
  return Array.from(
    { length: Math.min(KEPT_RUNS, count) },
    (_, place) => campaign.savedAt + (count - place) * step,
  ).reverse()
}

/** The deliveries, latest first. A run's list grows while it goes out. */
export function campaignLogs(world: World, campaign: CampaignRecord): CampaignLog[] {
  const now = (campaign.pausedAt ?? world.now()) - campaign.rested
  const people = recipientsOf(world, campaign)
  const channels = campaign.channel === 'both' ? (['email', 'telegram'] as const) : [campaign.channel]
  const { delivered } = campaign
  const logs = runsOf(campaign, now)
    .flatMap((start, run) =>
      people.flatMap((person, place) =>
        channels.map((channel, way): CampaignLog => {
          const at = start + place * PACE
          const id = (delivered[0]?.id ?? 0) + ((run + 1) * people.length + place) * 2 + way + 1
          const hasFailed =
            (channel === 'telegram' && !person.telegram_id) || chance(world.seed, campaign.id, id) < FAILS
          const status = at > now ? 'pending' : hasFailed ? 'failed' : 'sent'
          return {
            id,
            user: { name: person.name, email: person.email },
            user_id: person.id,
            channel,
            status,
            sent_at: status === 'sent' ? isoText(at) : null,
            error_message: status === 'failed' ? 'The recipient could not be reached.' : null,
            created_at: isoText(start),
          }
        }),
      ),
    )
    .reverse()
  return [...logs, ...delivered]
}

/** Saves a campaign. Its runs are counted anew, but people who have got it stay in the log. */
export function writeCampaign(world: World, campaign: CampaignRecord, form: CampaignForm): void {
  const delivered = campaignLogs(world, campaign).filter(({ status }) => status !== 'pending')
  Object.assign(campaign, form, { delivered, savedAt: world.now(), pausedAt: null, rested: 0 })
}

/** A campaign begins as scheduled, is active while it goes out, and ends as completed if it goes out only once. */
export function statusOf(world: World, campaign: CampaignRecord): string {
  if (campaign.status === 'draft') return 'draft'
  if (campaign.pausedAt !== null) return 'paused'
  const now = world.now() - campaign.rested
  const last = runsOf(campaign, now).at(-1)
  if (last === undefined) return 'scheduled'
  if (now < last + recipientsOf(world, campaign).length * PACE) return 'active'
  return campaign.schedule_type === 'once' ? 'completed' : 'scheduled'
}

export function toCampaign(world: World, record: CampaignRecord): Campaign {
  const { name, subject, content_type, blade_view, content, channel, target_type, scheduled_at } = record
  const { schedule_type, schedule_cron, interval_value, interval_unit } = record
  return {
    id: record.id,
    name,
    subject,
    content_type,
    blade_view,
    content,
    channel,
    target_type,
    scheduled_at,
    schedule_type,
    schedule_cron,
    interval_value,
    interval_unit,
    status: statusOf(world, record),
    users: record.user_ids.flatMap((userId) => {
      const person = world.person(userId)
      return person ? [{ id: person.id, name: person.name, email: person.email }] : []
    }),
    creator: { name: world.person(record.creatorId)?.name },
  }
}

const usual = {
  blade_view: null,
  content: '',
  channel: 'email',
  target_type: 'all_valid_users',
  user_ids: [],
  schedule_type: 'once',
  scheduled_at: null,
  schedule_cron: null,
  interval_value: null,
  interval_unit: 'days',
  status: 'scheduled',
  creatorId: 2,
  pausedAt: null,
  rested: 0,
  delivered: [],
} satisfies Partial<CampaignRecord>

/** The campaigns of a new world, newest first. */
export const usualCampaigns = (now: number): CampaignRecord[] => [
  {
    ...usual,
    id: 4,
    name: 'New year, new limits',
    subject: 'Your plan gets more bots in January',
    content_type: 'blade_view',
    blade_view: 'emails.campaigns.news',
    target_type: 'paid_subscribers',
    scheduled_at: new Date(now + 6 * DAY).toISOString(),
    savedAt: now - DAY,
  },
  {
    ...usual,
    id: 3,
    name: 'Finish setting up',
    subject: 'Two steps are left',
    content_type: 'raw_html',
    content: '<p>Connect a broker, and your first bot can start.</p>',
    target_type: 'users_with_active_bots',
    schedule_type: 'weekly',
    savedAt: now - 30 * DAY,
  },
  {
    ...usual,
    id: 2,
    name: 'Holiday hours',
    subject: 'The market rests on Friday',
    content_type: 'raw_text',
    content: 'There is no trading on Friday. Bots go on by themselves on Monday.',
    channel: 'both',
    target_type: 'users_with_active_bots',
    scheduled_at: new Date(now - 2 * DAY).toISOString(),
    savedAt: now - 3 * DAY,
  },
  {
    ...usual,
    id: 1,
    name: 'Survey',
    subject: 'Three questions',
    content_type: 'raw_text',
    content: 'What do you miss most?',
    status: 'draft',
    savedAt: now - 40 * DAY,
  },
]
