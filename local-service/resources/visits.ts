import { formatRelativeTime } from '@/shared/formats/times'
import type { IpJourneyStats } from '@/types/ipJourney'
import type { IndiaVisits, PageVisitStats, RecentVisit, WorldVisits } from '@/types/visits'
import type { UserActivityPage } from '@/types/usage'
import type { VisitPaths } from '@/types/remote/paths/visits'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound } from '../http/refusal'
import { dayNumber, startOfDay, weekday } from '../world/calendar'
import { percentOf } from '../world/figures'
import { groupBy } from '../world/groupBy'
import { adRevenue } from '../world/visits/adRevenue'
import { byDay, largest, placesIn } from '../world/visits/counts'
import { journeysIn, toIpJourney } from '../world/visits/journeys'
import { activitiesOf, uniqueVisitors, visitsOf, type Activity } from '../world/visits/visits'
import { pageOf, selected } from './lists'

const DAY = 86_400_000
const HOUR = 3_600_000

function daysIn({ args }: Call): number {
  const days = args.number('days') ?? 30
  check({ days: (days < 1 || days > 93) && 'Choose 1 to 93 days.' })
  return days
}

const since = (visits: readonly Activity[], from: number) => visits.filter(({ at }) => at >= from)

function pageVisitStats(call: Call): PageVisitStats {
  const { world } = call
  const days = daysIn(call)
  const visits = visitsOf(world, days)
  const today = since(visits, startOfDay(dayNumber(world.now())))
  const lastDay = since(visits, world.now() - DAY)
  return {
    summary: {
      total_visits: visits.length,
      unique_ips: uniqueVisitors(visits),
      visits_today: today.length,
      unique_ips_today: uniqueVisitors(today),
      visits_last_24h: lastDay.length,
      unique_ips_last_24h: uniqueVisitors(lastDay),
      buffer_size: 0,
    },
    top_pages: largest(visits, ({ path }) => path).map(([path, { length }]) => ({ path, count: length })),
    top_countries: placesIn(visits).map(({ visits, ...country }) => ({ ...country, count: visits.length })),
    daily_trend: byDay(world, visits, days, ({ at }) => at).map(({ date, items }) => ({
      date,
      count: items.length,
      unique_ips: uniqueVisitors(items),
    })),
  }
}

function indiaMap(call: Call): IndiaVisits {
  const visits = visitsOf(call.world, daysIn(call)).filter(({ visitor }) => visitor.place?.country_code === 'IN')
  const states = largest(visits, ({ visitor }) => visitor.place?.state ?? '', Infinity)
  return {
    states: states
      .map(([state, visits]) => ({ state, unique_ips: uniqueVisitors(visits), total_visits: visits.length }))
      .sort((one, other) => other.unique_ips - one.unique_ips),
    total_unique_ips: uniqueVisitors(visits),
    total_states: states.length,
  }
}

function worldMap(call: Call): WorldVisits {
  const visits = visitsOf(call.world, daysIn(call)).filter(({ visitor }) => visitor.place)
  const countries = placesIn(visits).map(({ visits, ...country }) => ({ ...country, total_visits: visits.length }))
  return { countries, total_unique_ips: uniqueVisitors(visits), total_countries: countries.length }
}

function recentVisits({ world, args }: Call): RecentVisit[] {
  return visitsOf(world, 2)
    .slice(0, args.number('limit') ?? 30)
    .map(({ id, at, path, visitor: { ip, place } }) => ({
      id,
      ip,
      path,
      city: place?.city,
      subdivisions: place ? [{ name: place.state }] : [],
      country_code: place?.country_code,
      country: place?.country,
      visited_at_relative: formatRelativeTime(at, new Date(world.now())),
    }))
}

function ipJourneys(call: Call): IpJourneyStats {
  const { world, args } = call
  const days = daysIn(call)
  const all = visitsOf(world)
  const visits = visitsOf(world, days)
  const journeys = journeysIn(all)
  const converted = journeys.filter(({ visitor }) => visitor.person).length
  const now = world.now()
  const today = dayNumber(now)
  const todays = since(all, startOfDay(today))
  const lastDay = since(all, now - DAY)
  const seenSince = (from: number) => journeys.filter(({ visits: [latest] }) => latest && latest.at >= from)
  const found = selected(seenSince(startOfDay(today - days + 1)), args, {
    searched: ({ visitor }) => [visitor.ip],
    filters: { converted: ({ visitor }, value) => String(visitor.person !== null) === value },
  })
  const { data, meta } = pageOf(found, args, 200)
  const hours = new Map(groupBy(lastDay, ({ at }) => Math.floor((now - at) / HOUR)))
  return {
    summary: {
      total_ips: journeys.length,
      total_visits_all_time: all.length,
      total_converted: converted,
      conversion_rate: Math.round(percentOf(converted, journeys.length) * 10) / 10,
      today_visits: todays.length,
      today_unique_ips: uniqueVisitors(todays),
      this_week_visits: since(all, startOfDay(today - ((weekday(today) + 6) % 7))).length,
      this_month_visits: since(all, startOfDay(today - new Date(today * DAY).getUTCDate() + 1)).length,
    },
    charts: {
      daily_trend: byDay(world, visits, days, ({ at }) => at).map(({ date, items }) => ({
        date,
        visits: items.length,
        unique_ips: uniqueVisitors(items),
      })),
      hourly_trend: Array.from({ length: 24 }, (_, place) => {
        const ago = 23 - place
        const hour = Math.floor((now - ago * HOUR - startOfDay(today - 1)) / HOUR) % 24
        return { hour, visits: hours.get(ago)?.length ?? 0 }
      }),
      top_countries: placesIn(visits)
        .slice(0, 10)
        .map(({ country_code, country, visits }) => ({ country_code, country, visits: visits.length })),
      top_paths: largest(visits, ({ path }) => path).map(([path, { length }]) => ({ path, visits: length })),
    },
    recent_journeys: seenSince(now - DAY).map(toIpJourney),
    journeys: { data: data.map(toIpJourney), last_page: meta.last_page },
  }
}

function userActivities({ world, args }: Call): UserActivityPage {
  const found = selected(activitiesOf(world), args, {
    searched: ({ visitor: { person }, path }) => [person?.name, person?.email, path],
    filters: {
      user_id: ({ visitor: { person } }, value) => String(person?.id) === value,
      type: ({ type }, value) => type === value,
      path: ({ path }, value) => path.toLowerCase().includes(value.toLowerCase()),
    },
  })
  const { data, meta } = pageOf(found, args, 100)
  return {
    data: data.map(({ id, visitor: { person }, type, path, data, at }) => ({
      id,
      type,
      path,
      data,
      user_id: person?.id ?? null,
      user: person && { name: person.name },
      occurred_at: new Date(at).toISOString(),
    })),
    total: meta.total,
    current_page: meta.current_page,
    per_page: meta.per_page,
  }
}

/** Visitors, their origins and the pages that they opened, for the staff. */
export const visitPaths: ServesPaths<keyof VisitPaths> = {
  'GET /admin/page-visit-stats': (call) => ({ data: pageVisitStats(call) }),
  'GET /admin/page-visit-india-map': (call) => ({ data: indiaMap(call) }),
  'GET /admin/page-visit-country-map': (call) => ({ data: worldMap(call) }),
  'GET /admin/page-visit-recent': (call) => ({ data: { visits: recentVisits(call) } }),
  'GET /admin/adsense-revenue-estimate': (call) => {
    const days = daysIn(call)
    return { data: adRevenue(visitsOf(call.world, days), days) }
  },
  'GET /admin/ip-journeys': (call) => ({ data: ipJourneys(call) }),
  'GET /admin/ip-journeys/:id': (call) => {
    const journeys = journeysIn(visitsOf(call.world))
    const journey = journeys.find(({ visitor }) => String(visitor.id) === call.at.id)
    if (!journey) throw notFound('Journey')
    return { data: toIpJourney(journey) }
  },
  'GET /admin/user-activities': (call) => userActivities(call),
}
