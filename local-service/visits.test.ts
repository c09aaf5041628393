import { afterEach, beforeEach, expect, it } from 'vitest'
import type { IpJourney, IpJourneyStats } from '@/types/ipJourney'
import type { UiDashboardData, UserActivityPage } from '@/types/usage'
import type { IndiaVisits, PageVisitStats, WorldVisits } from '@/types/visits'
import { startService, type RunningService } from './runningService'
import { sumOf } from './world/figures'

let running: RunningService
let staff: string
beforeEach(async () => {
  running = await startService()
  staff = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const get = async <Answer>(path: string, token = staff) =>
  (await running.send<Answer>('GET', `/api/v1/admin/${path}`, token)).body
const data = async <Answer>(path: string) => (await get<{ data: Answer }>(path)).data
const journeys = (query: string) => data<IpJourneyStats>(`ip-journeys?${query}`)
const activities = (query: string) => get<UserActivityPage>(`user-activities?${query}`)
const counts = (rows: readonly { count?: unknown; visits?: unknown }[] = []) =>
  sumOf(rows.map(({ count, visits }) => Number(count ?? visits)))

it('counts the same visits on every screen', async () => {
  const [stats, india, world, seen, pageViews, all] = await Promise.all([
    data<PageVisitStats>('page-visit-stats?days=30'),
    data<IndiaVisits>('page-visit-india-map?days=30'),
    data<WorldVisits>('page-visit-country-map?days=30'),
    journeys('days=30'),
    activities('type=page_view'),
    activities(''),
  ])
  expect(stats.summary?.total_visits).toBeGreaterThan(1_000)
  expect(counts(stats.daily_trend)).toBe(stats.summary?.total_visits)
  expect(counts(seen.charts?.daily_trend)).toBe(stats.summary?.total_visits)
  expect(counts(seen.charts?.hourly_trend)).toBe(stats.summary?.visits_last_24h)
  expect(seen.summary).toMatchObject({
    today_visits: stats.summary?.visits_today,
    total_visits_all_time: pageViews.total,
  })
  expect(sumOf((india.states ?? []).map(({ unique_ips }) => Number(unique_ips)))).toBe(india.total_unique_ips)
  expect(world.countries?.find(({ country_code }) => country_code === 'IN')?.unique_ips).toBe(india.total_unique_ips)

  const { body } = await running.call<UiDashboardData>(staff, 'admin', 'uiDashboardStats')
  expect(body.userActivities?.summary?.totalActivities).toBe(all.total)
  expect(counts(body.userActivities?.typeDistribution)).toBe(all.total)
})

it('adds the pages that a client reports to the journey of its signed-in user', async () => {
  const trader = running.tokenOf('Trader')
  const path = '/reports/never-opened-before'
  const sent = { type: 'page_view', path, occurred_at: new Date(running.service.world.now()).toISOString() }
  await activities('')
  await running.send('POST', '/api/v1/user-activities/batch', trader, { activities: [sent, { path }, null] })

  const { data: rows, total } = await activities(`path=${path}&user_id=11`)
  expect(total).toBe(1)
  expect(rows?.[0]?.user).toEqual({ name: 'Meera Kulkarni' })
  const own = (await journeys('days=7')).recent_journeys?.find(({ user }) => user?.id === 11)
  expect((await data<IpJourney>(`ip-journeys/${own?.id}`)).events?.at(-1)?.path).toBe(path)
})

it('narrows journeys down, and shows them only to staff', async () => {
  const { journeys: found } = await journeys('days=90&converted=false&search=198.18.2&per_page=200')
  expect(found?.data?.length).toBeGreaterThan(0)
  expect(found?.data?.every(({ ip, converted }) => ip?.includes('198.18.2') && !converted)).toBe(true)
  const trader = running.tokenOf('Trader')
  for (const path of ['ip-journeys', 'ip-journeys/1', 'user-activities', 'page-visit-recent', 'page-visit-stats']) {
    expect((await running.send('GET', `/api/v1/admin/${path}`, trader)).status, path).toBe(403)
  }
  expect((await running.send('GET', '/api/v1/admin/ip-journeys?days=94', staff)).status).toBe(422)
})
