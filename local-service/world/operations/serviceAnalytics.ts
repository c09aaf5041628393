import { formatRelativeTime } from '@/shared/formats/times'
import type { FailedCheck, ServiceLog, ServiceLogAnalytics, ServiceUptime } from '@/types/serviceLogs'
import { dayNumber, dayText, isoText } from '../calendar'
import { groupBy } from '../groupBy'
import type { World } from '../world'
import { checksOf, type Check } from './checks'
import { isOnline, SERVICES } from './services'

const HOUR = 3_600_000
const DAY = 24 * HOUR
const RECENT_LOGS = 40
const WINDOWS = { '15m': HOUR / 4, '30m': HOUR / 2, '1h': HOUR, '3h': 3 * HOUR }

const isDown = ({ isUp }: Check) => !isUp
const isChange = ({ isUp, wasUp }: Check) => wasUp !== null && wasUp !== isUp
const count = (checks: readonly Check[], holds: (check: Check) => boolean) => checks.filter(holds).length

const uptimeOf = (checks: readonly Check[]) =>
  checks.length ? Math.round((1 - count(checks, isDown) / checks.length) * 10_000) / 100 : null

/** Statistics of the checks of the last days. */
export function serviceAnalytics(world: World, days: number): ServiceLogAnalytics {
  const now = world.now()
  const since = (checks: readonly Check[], length: number) => checks.filter(({ at }) => at > now - length)
  const ageOf = (at: number) => formatRelativeTime(at, new Date(now))

  const services = SERVICES.map((service) => ({
    service,
    isOnline: isOnline(world, service),
    checks: checksOf(world, service, now - days * DAY),
  }))
  const all = services.flatMap(({ checks }) => checks).sort((one, other) => other.at - one.at)
  const failed = all.filter(isDown)
  const lastWeek = since(all, 7 * DAY)
  const online = services.filter(({ isOnline }) => isOnline).length

  const toUptime = ({ service, isOnline, checks }: (typeof services)[number], place: number): ServiceUptime => {
    const latencies = checks.map(({ latency }) => latency)
    const down = count(checks, isDown)
    return {
      id: place + 1,
      name: service.name,
      key: service.key,
      currentStatus: isOnline,
      totalLogs: checks.length,
      upCount: checks.length - down,
      downCount: down,
      uptime24h: uptimeOf(since(checks, DAY)),
      uptime7d: uptimeOf(since(checks, 7 * DAY)),
      uptimeOverall: uptimeOf(checks),
      avgLatencySeconds: Math.round((latencies.reduce((sum, one) => sum + one, 0) / latencies.length) * 10) / 10,
      maxLatencySeconds: latencies.reduce((most, one) => Math.max(most, one), 0),
      lastTouchedHuman: ageOf(checks.findLast(({ isUp }) => isUp)?.at ?? now),
    }
  }
  const toFailure = ({ id, service, latency, at }: Check): FailedCheck => ({
    id,
    serviceName: service.name,
    latencySeconds: latency,
    createdAtHuman: ageOf(at),
    createdAt: isoText(at),
  })
  const toLog = ({ id, service, isUp, wasUp, latency, at }: Check): ServiceLog => ({
    id,
    serviceName: service.name,
    status: isUp,
    previousStatus: wasUp,
    latencySeconds: latency,
    touchedAtHuman: ageOf(at),
    createdAt: isoText(at),
  })

  return {
    overview: {
      totalServices: services.length,
      onlineNow: online,
      offlineNow: services.length - online,
      totalLogs: all.length,
      totalUp: all.length - failed.length,
      totalDown: failed.length,
      incidents7d: count(lastWeek, (check) => isChange(check) && isDown(check)),
      statusChanges7d: count(lastWeek, isChange),
      recentDown24h: since(failed, DAY).length,
    },
    services: services.map(toUptime),
    dailyStats: groupBy(all, ({ at }) => dayNumber(at))
      .map(([day, checks]) => {
        const down = count(checks, isDown)
        return { date: dayText(day), up: checks.length - down, down }
      })
      .reverse(),
    recentLogs: all.slice(0, RECENT_LOGS).map(toLog),
    failureWindows: Object.fromEntries(
      Object.entries(WINDOWS).map(([window, length]) => {
        const events = since(failed, length).map(toFailure)
        return [window, { total: events.length, events }]
      }),
    ),
    failureTimeline: since(failed, DAY)
      .map(({ at, latency }) => ({ x: isoText(at), y: latency }))
      .reverse(),
    checkedAt: isoText(now),
  }
}
