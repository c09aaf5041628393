import type { ApiLog, ApiLogDetail, ApiLogRun } from '@/types/apiLog'
import { DAYS_KEPT, eventsOfBot, passOn, toProcessLog } from './botLogs'
import type { BotRecord } from './bots'
import { dateText, dayNumber, isoText, sessionEnd, sessionStart, timeText, tradingDaysUpTo } from './calendar'
import { INDICES } from './indices'
import { GRID, versionAt } from './marketVersions'
import { isStaff, type Person } from './people'
import { wasFed } from './operations/feed'
import type { World } from './world'

const FIRST = Date.UTC(2025, 0, 1)

/** The times at which the market's data were fetched, on the days whose logs are kept, newest first. */
export function fetchesOf(world: World): number[] {
  const now = world.time()
  return tradingDaysUpTo(dayNumber(now), DAYS_KEPT)
    .flatMap((day) => {
      const start = sessionStart(day)
      const count = Math.floor((Math.min(now, sessionEnd(day)) - start) / GRID) + 1
      return Array.from({ length: Math.max(0, count) }, (_, place) => start + place * GRID)
    })
    .filter((at) => wasFed(world, at))
    .reverse()
}

export const toApiLog = (at: number): ApiLog => ({
  id: (at - FIRST) / GRID,
  date: dateText(at),
  time: timeText(at),
  market_version: versionAt(at),
})

const WRITTEN = /^mv-(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)-/

/** The time at which the data of this market version were fetched. */
export function fetchNamed(world: World, version: string): number | undefined {
  const [, year, month, day, ...clock] = WRITTEN.exec(version) ?? []
  const at = Date.parse(`${year}-${month}-${day}T${clock.join(':')}+05:30`)
  return versionOf(at) === version && fetchesOf(world).includes(at) ? at : undefined
}

const versionOf = (at: number) => (Number.isNaN(at) ? undefined : versionAt(at))

/** The staff see all bots, everybody else only their own. */
export const botsSeenBy = (world: World, person: Person) => (isStaff(person) ? world.bots : world.botsOf(person.id))

/** The fetches after which something happened to these bots' trades. */
export const eventfulFetches = (world: World, bots: readonly BotRecord[]) =>
  new Set(bots.flatMap((bot) => [...eventsOfBot(world, bot).keys()]))

function runsAt(world: World, bots: readonly BotRecord[], at: number): ApiLogRun[] {
  return bots.flatMap((bot) => {
    const pass = passOn(world, bot, at)
    if (!pass) return []
    const { started_at, duration_seconds, trade_events_count, trade_events = [] } = toProcessLog(pass)
    return {
      id: bot.id,
      bot_name: bot.name,
      user_name: world.person(bot.userId)?.name,
      bots_id: bot.id,
      started_at,
      duration_seconds,
      trade_events_count,
      trade_events: trade_events.map(({ type, data }) => ({ type, data })),
    }
  })
}

interface Asked {
  bots: readonly BotRecord[]
  withEventsOnly: boolean
}

export function toDetail(world: World, at: number, { bots, withEventsOnly }: Asked): ApiLogDetail {
  const runs = runsAt(world, bots, at).filter(({ trade_events_count }) => trade_events_count > 0 || !withEventsOnly)
  const { date, time, market_version } = toApiLog(at)
  const quotes = INDICES.map((index) => {
    const price = world.prices.index(index, at)
    return [index.script, { last_price: Number(price.toFixed(2)), timestamp: isoText(at) }]
  })
  return {
    market_version,
    date,
    time,
    scripts: INDICES.map(({ script }) => script),
    data: Object.fromEntries(quotes),
    bot_logs_count: runs.length,
    bot_logs: runs,
  }
}
