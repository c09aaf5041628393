import { formatRelativeTime } from '@/shared/formats/times'
import type { UiDashboardData, UpgradeVisitor } from '@/types/usage'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { dayNumber, shortDate } from '../world/calendar'
import { groupBy } from '../world/groupBy'
import type { Person } from '../world/people'
import { byDay, largest } from '../world/visits/counts'
import { activitiesOf, type Activity } from '../world/visits/visits'
import type { World } from '../world/world'
import { staffOnly } from './staffOnly'

const DAYS = 30
const DAY = 86_400_000
const UPGRADE = '/account/plan-upgrade'

type Own = Activity & { visitor: { person: Person } }

const isOwn = (activity: Activity): activity is Own => activity.visitor.person !== null

const who = ({ id, name, email }: Person) => ({ userId: id, userName: name, userEmail: email ?? '' })
const ago = (world: World, at = 0) => formatRelativeTime(at, new Date(world.now()))
const isToday = (world: World, at: number) => dayNumber(at) === dayNumber(world.now())
const dateLabel = (day: number) => shortDate(day).slice(0, 6)

function userActivities(world: World, all: readonly Activity[], own: readonly Own[]) {
  const recent = own.filter(({ at }) => at >= world.now() - DAY)
  const hourOf = ({ at }: Activity) => Math.floor(((at + 5.5 * 3_600_000) % DAY) / 3_600_000)
  const pages = largest(all, ({ path }) => path, 6)
  return {
    summary: {
      totalActivities: all.length,
      activitiesToday: all.filter(({ at }) => isToday(world, at)).length,
      uniqueUsersTracked: new Set(own.map(({ visitor }) => visitor)).size,
    },
    typeDistribution: largest(all, ({ type }) => type).map(([type, { length }]) => ({ type, count: length })),
    dailyTrend: byDay(world, all, DAYS, ({ at }) => at).map(({ day, items }) => ({
      dateLabel: dateLabel(day),
      count: items.length,
    })),
    hourlyPageStacks: {
      categories: Array.from({ length: 24 }, (_, hour) => hour),
      series: pages.map(([name, activities]) => {
        const data = Array.from({ length: 24 }, () => 0)
        for (const activity of activities) data[hourOf(activity)] = (data[hourOf(activity)] ?? 0) + 1
        return { name, data }
      }),
    },
    topPages: largest(all, ({ path }) => path).map(([path, { length }]) => ({ path, count: length })),
    topUsers: largest(own, ({ visitor }) => visitor.person).map(([person, { length }]) => ({
      ...who(person),
      count: length,
    })),
    recentEventUsers: groupBy(recent, ({ visitor }) => visitor.person)
      .slice(0, 20)
      .map(([person, activities]) => ({
        ...who(person),
        latestType: activities[0]?.type,
        latestPath: activities[0]?.path,
        totalActivities: activities.length,
        latestOccurredAtRelative: ago(world, activities[0]?.at),
      })),
  } satisfies UiDashboardData['userActivities']
}

function botModifications(world: World) {
  const changes = world.botChanges.flatMap((change) => {
    const person = world.people.find(({ name }) => name === change.user_name)
    const bot = world.bots.find(({ id }) => id === change.botId)
    const at = Date.parse(`${change.created_at?.replace(' ', 'T')}+05:30`)
    return person && bot ? [{ ...change, person, bot, at }] : []
  })
  const days = byDay(world, changes, DAYS, ({ at }) => at)
  const unique = <Key>(items: typeof changes, keyOf: (change: (typeof changes)[number]) => Key) =>
    new Set(items.map(keyOf)).size
  const byPerson = groupBy(changes, ({ person }) => person)
  return {
    summary: {
      totalModifications: changes.length,
      modificationsToday: changes.filter(({ at }) => isToday(world, at)).length,
      uniqueBotsModified: unique(changes, ({ bot }) => bot),
      uniqueUsersModifying: byPerson.length,
    },
    dailyTrend: days.map(({ day, items }) => ({ dateLabel: dateLabel(day), count: items.length })),
    dailyUserCounts: days.map(({ items }) => ({ uniqueUsers: unique(items, ({ person }) => person) })),
    topChangedFields: largest(
      changes.flatMap(({ changed_fields = [] }) => changed_fields),
      (field) => field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`),
    ).map(([field, { length }]) => ({ field, count: length })),
    topUsers: largest(changes, ({ person }) => person).map(([person, { length }]) => ({
      ...who(person),
      count: length,
    })),
    topBots: largest(changes, ({ bot }) => bot).map(([{ id, name, userId }, { length }]) => ({
      botId: id,
      botName: name ?? undefined,
      userName: world.person(userId)?.name,
      count: length,
    })),
    userModificationActivity: byPerson.map(([person, own]) => ({
      ...who(person),
      totalModifications: own.length,
      modifiedBots: unique(own, ({ bot }) => bot),
      latestModificationAtRelative: ago(world, own[0]?.at),
    })),
  } satisfies UiDashboardData['botModifications']
}

function planUpgrade(world: World, own: readonly Own[]) {
  const visits = own.filter(({ path }) => path === UPGRADE)
  const toVisitor = ([person, visits]: [Person, Own[]]): UpgradeVisitor => ({
    ...who(person),
    visitCount: visits.length,
    lastVisitedAtRelative: ago(world, visits[0]?.at),
  })
  return {
    visitors: largest(visits, ({ visitor }) => visitor.person).map(toVisitor),
    recentVisitors: groupBy(visits, ({ visitor }) => visitor.person)
      .slice(0, 10)
      .map(toVisitor),
    totalVisits: visits.length,
  }
}

function uiDashboardStats({ world }: Call): UiDashboardData {
  const all = activitiesOf(world)
  const own = all.filter(isOwn)
  return {
    userActivities: userActivities(world, all, own),
    botModifications: botModifications(world),
    planUpgrade: planUpgrade(world, own),
  }
}

export const adminUsage: Serves<'admin', 'uiDashboardStats'> = staffOnly({
  uiDashboardStats: { flat: uiDashboardStats },
})
