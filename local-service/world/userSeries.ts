import type { UserActivitySeries, UserGrowthSeries } from '@/types/platform'
import { dayNumber, daysUpTo, shortDate } from './calendar'
import type { Person } from './people'
import { between, chance } from './random'
import type { UserRow } from './userRecord'
import type { World } from './world'

const dayOf = (time: string | null) => dayNumber(Date.parse(time ?? ''))
/** A day without its year. */
const labelOf = (day: number) => shortDate(day).slice(0, 6)

const lastDays = (world: World, count: number) => daysUpTo(dayNumber(world.now()), count)

/** How many of the moments lie on each of the days. */
function countsOn(days: readonly number[], moments: readonly number[]): number[] {
  const counts = new Map<number, number>()
  for (const day of moments) counts.set(day, (counts.get(day) ?? 0) + 1)
  return days.map((day) => counts.get(day) ?? 0)
}

export function growthOf(world: World, users: readonly UserRow[], count: number): UserGrowthSeries {
  const days = lastDays(world, count)
  const joined = (isCounted: (user: UserRow) => boolean) =>
    countsOn(
      days,
      users.filter(isCounted).map(({ person }) => dayOf(person.created_at)),
    )
  const by = (channel: Person['channel']) => joined(({ person }) => person.channel === channel)
  return {
    labels: days.map(labelOf),
    counts: joined(() => true),
    emailCounts: by('email'),
    googleCounts: by('google'),
    telegramCounts: by('telegram'),
    activeBotCounts: joined(({ figures }) => figures.bots.active > 0),
  }
}

/**
 * Logins on each day. Only the last login of each user is known: for former days, which had more, the usual number is
 * taken.
 */
function loginsOn(world: World, days: readonly number[], people: readonly Person[]): number[] {
  const last = countsOn(
    days,
    people.map((person) => dayOf(person.last_login_at)),
  )
  return last.map((count, place) => {
    const day = days[place] ?? 0
    return day === dayNumber(world.now())
      ? count
      : Math.max(count, Math.round(between(chance(world.seed, day), 110, 170)))
  })
}

export function activityOf(world: World, people: readonly Person[], count: number): UserActivitySeries {
  const days = lastDays(world, count)
  return {
    labels: days.map(labelOf),
    loginCounts: loginsOn(world, days, people),
    signupCounts: countsOn(
      days,
      people.map((person) => dayOf(person.created_at)),
    ),
    tradeCounts: countsOn(
      days,
      [...world.positions.values()].map(({ openedAt }) => dayNumber(openedAt)),
    ),
  }
}
