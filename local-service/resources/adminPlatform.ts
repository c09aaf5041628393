import type { AdminPlatformMethods } from '@/types/remote/admin/platform'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { dayNumber } from '../world/calendar'
import { declinedSignups } from '../world/declinedSignups'
import { groupBy } from '../world/groupBy'
import type { Person } from '../world/people'
import {
  channelsOf,
  everybody,
  isNew,
  geographyOf,
  onboardingOf,
  rowsOf,
  summaryOf,
  todayOf,
  toRecentUser,
} from '../world/platform'
import { activityOf, growthOf } from '../world/userSeries'
import type { World } from '../world/world'
import { staffOnly } from './staffOnly'

const RECENT = 10

const daysIn = ({ args }: Call) => Math.min(365, Math.max(1, args.number('days') ?? 30))

const latest = (people: Person[], timeOf: (person: Person) => string | null) =>
  [...people].sort((one, other) => Date.parse(timeOf(other) ?? '') - Date.parse(timeOf(one) ?? ''))

const users = (world: World, people: Person[]) => ({
  data: { users: people.map((person) => toRecentUser(world, person)) },
})

function recentUsers({ world }: Call) {
  return users(
    world,
    latest(
      everybody(world).filter((person) => isNew(world, person)),
      ({ created_at }) => created_at,
    ),
  )
}

function recentLogins({ world }: Call) {
  const known = everybody(world).filter(({ last_login_at }) => last_login_at)
  return users(world, latest(known, ({ last_login_at }) => last_login_at).slice(0, RECENT))
}

function declinedSignupStats({ world }: Call) {
  const declined = declinedSignups(world)
  const today = dayNumber(world.now())
  return {
    data: {
      totalDeclined: declined.length,
      todayDeclined: declined.filter(({ created_at }) => dayNumber(Date.parse(created_at ?? '')) === today).length,
      recentDeclined: declined.slice(0, RECENT),
      countryCounts: groupBy(declined, ({ country }) => country ?? 'Unknown')
        .map(([country, { length: count }]) => ({ country, count }))
        .sort((one, other) => other.count - one.count),
    },
  }
}

/** The figures of the service as a whole. */
export const adminPlatform: Serves<'admin', keyof AdminPlatformMethods> = staffOnly({
  systemTradeSummary: { flat: ({ world }: Call) => ({ data: summaryOf(world) }) },
  todayReport: { flat: ({ world }: Call) => ({ data: todayOf(world) }) },
  userGrowthStats: { flat: (call: Call) => ({ data: growthOf(call.world, rowsOf(call.world), daysIn(call)) }) },
  userActivityChart: { flat: (call: Call) => ({ data: activityOf(call.world, everybody(call.world), daysIn(call)) }) },
  userOnboardingStats: { flat: ({ world }: Call) => ({ data: onboardingOf(world) }) },
  userChannelBreakdown: { flat: ({ world }: Call) => ({ data: channelsOf(world) }) },
  userGeoStats: { flat: ({ world }: Call) => ({ data: geographyOf(world) }) },
  recentUsers: { flat: recentUsers },
  recentLogins: { flat: recentLogins },
  declinedSignupStats: { flat: declinedSignupStats },
})
