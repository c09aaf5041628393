import { dayNumber, startOfDay } from '../calendar'
import type { Person } from '../people'
import { between, chance, pick } from '../random'
import type { World } from '../world'
import { indianPlaces, placesAbroad, type Place } from './places'

export interface Visitor {
  id: number
  ip: string
  /** The user who has signed in from this address, if any has. */
  person: Person | null
  /** Null for addresses whose place is unknown. */
  place: Place | null
  /** The site that led here first. */
  source: string | null
  agent: string
}

/** A page view, click or scroll that a visitor's client has reported. */
export interface Activity {
  id: number
  visitor: Visitor
  at: number
  type: string
  path: string
  data: Record<string, unknown> | null
}

/** An activity as a running client has sent it. The visitor is only looked up when somebody asks for activities. */
export type SentActivity = Omit<Activity, 'id' | 'visitor'> & { person: Person | null }

const HISTORY_DAYS = 90
const STRANGERS = 2_500
const MINUTE = 60_000

const PUBLIC_PATHS = ['/', '/', '/', '/pricing', '/blog', '/blog/how-index-options-work', '/faq', '/login']
const OWN_PATHS =
  '/dashboard /dashboard /dashboard /trades/open /trades/open /bots /bots /trades /reports /reports/daily-pnl /account/plan-upgrade /notifications /profile /support'.split(
    ' ',
  )
const SOURCES = [null, null, 'https://search.example/?q=index+options', 'https://video.example/watch/orvixbot']
export const AGENTS = [
  'Mozilla/5.0 (Linux; Android 15; Pixel 8) AppleWebKit/537.36 Chrome/142.0 Mobile Safari/537.36',
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/142.0 Safari/537.36',
  'Mozilla/5.0 (iPhone; CPU iPhone OS 18_2 like Mac OS X) AppleWebKit/605.1.15 Version/18.2 Mobile Safari/604.1',
]

const DETAILS = {
  page_view: { referrer: null, query: null },
  click: { element: 'Refresh' },
  scroll: { percent: 75 },
}

const COUNTRY_CODES: Record<string, string> = { India: 'IN', UAE: 'AE', Singapore: 'SG', 'United Kingdom': 'GB' }

/** The country that a visitor comes from; empty for a stranger from somewhere abroad. */
function countryFor(person: Person | null, draw: (what: number) => number): string {
  if (person) return COUNTRY_CODES[person.country] ?? 'IN'
  return draw(2) < 0.7 ? 'IN' : ''
}

function placeFor(person: Person | null, draw: (what: number) => number): Place | null {
  if (draw(1) < 0.03) return null
  const code = countryFor(person, draw)
  // The busiest cities stand first.
  if (code === 'IN') return pick(draw(3) ** 2.2, indianPlaces)
  return placesAbroad.find(({ country_code }) => country_code === code) ?? pick(draw(3) ** 1.6, placesAbroad)
}

function visitorFor(seed: number, place: number, person: Person | null): Visitor {
  const id = 1 + place
  const draw = (what: number) => chance(seed, id, 200 + what)
  return {
    id,
    // A range that is kept free for tests.
    ip: `198.${18 + (id >> 16)}.${(id >> 8) & 255}.${id & 255}`,
    person,
    place: placeFor(person, draw),
    source: pick(draw(4), SOURCES),
    agent: pick(draw(5), AGENTS),
  }
}

/** Most activities are page views; `draw` picks a few clicks and scrolls among them. */
function activityType(draw: number): keyof typeof DETAILS {
  if (draw < 0.06) return 'click'
  return draw < 0.09 ? 'scroll' : 'page_view'
}

/**
 * Makes up the visitor's visits of the last months, from the latest one back, and the activities in each. People begin
 * a visit by signing up or in, and strangers only open public pages.
 */
function addVisits(world: World, visitor: Visitor, all: Activity[]): void {
  const { person } = visitor
  const draw = (...what: number[]) => chance(world.seed, visitor.id, 300, ...what)
  const now = world.now()
  const today = dayNumber(now)
  const joined = person ? dayNumber(Date.parse(person.created_at ?? '')) : -Infinity
  const first = Math.max(joined, today - HISTORY_DAYS + 1)
  const last = person?.last_login_at
    ? dayNumber(Date.parse(person.last_login_at))
    : Math.floor(between(draw(0), first, today + 1))

  const sessions = 1 + Math.floor(draw(1) ** 2 * (person ? 6 : 2))
  for (let session = 0; session < sessions; session++) {
    const day = last - Math.floor(session * between(draw(session, 2), 1, 9))
    if (day < first) return
    // Most come while the market is open.
    let at = startOfDay(day) + between((draw(session, 3) + draw(session, 4)) / 2, 5 * 60, 24 * 60) * MINUTE
    const entry = day === joined ? '/signup' : '/login'
    const steps = 1 + Math.floor(draw(session, 5) ** 2 * 7)
    for (let step = 0; step < steps && at <= now; step++) {
      const isEntry = person && !step
      const path = isEntry ? entry : pick(draw(session, step, 6), person ? OWN_PATHS : PUBLIC_PATHS)
      const type = person && !isEntry ? activityType(draw(session, step, 7)) : 'page_view'
      all.push({ id: 0, visitor, at, type, path, data: DETAILS[type] })
      at += between(draw(session, step, 8), 0.2, 6) * MINUTE
    }
  }
}

interface Known {
  visitors: Map<number, Visitor>
  /** All activities, latest first. */
  activities: Activity[]
  /** How many of the activities sent by running clients are among them. */
  taken: number
}

const knownIn = new WeakMap<World, Known>()

/** Makes up the visits of everybody with an account, and of strangers. */
function history(world: World): Known {
  const everybody = [...world.people, ...world.crowd()]
  const strangers = Array.from({ length: STRANGERS }, () => null)
  const activities: Activity[] = []
  const visitors = new Map<number, Visitor>()
  for (const [place, person] of [...everybody, ...strangers].entries()) {
    const visitor = visitorFor(world.seed, place, person)
    visitors.set(person?.id ?? 0, visitor)
    addVisits(world, visitor, activities)
  }
  activities.sort((one, other) => one.at - other.at)
  for (const [place, activity] of activities.entries()) activity.id = 1 + place
  return { visitors, activities: activities.reverse(), taken: 0 }
}

/** Finds a person's visitor. A person who has joined since the history was made up gets a new one. */
function visitorIn(world: World, { visitors }: Known, person: Person | null): Visitor {
  const key = person?.id ?? 0
  const visitor = visitors.get(key) ?? visitorFor(world.seed, STRANGERS + visitors.size, person)
  visitors.set(key, visitor)
  return visitor
}

/** The activities of the last months, latest first. The history is made up when somebody first asks for it. */
export function activitiesOf(world: World): readonly Activity[] {
  const known = knownIn.get(world) ?? history(world)
  knownIn.set(world, known)
  const sent = world.sentActivities.slice(known.taken)
  if (!sent.length) return known.activities
  const from = known.activities.length + 1
  const added = sent.map(({ person, ...activity }, place) => ({
    ...activity,
    id: from + place,
    visitor: visitorIn(world, known, person),
  }))
  known.activities = [...added, ...known.activities].sort((one, other) => other.at - one.at)
  known.taken = world.sentActivities.length
  return known.activities
}

const isPageView = ({ type }: Activity) => type === 'page_view'

/** The pages opened in the last `days` days, today among them. */
export function visitsOf(world: World, days = HISTORY_DAYS): Activity[] {
  const first = startOfDay(dayNumber(world.now()) - days + 1)
  return activitiesOf(world).filter((activity) => isPageView(activity) && activity.at >= first)
}

export const uniqueVisitors = (visits: readonly Activity[]) => new Set(visits.map(({ visitor }) => visitor)).size
