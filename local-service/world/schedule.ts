import type { ScheduleDefinition, ScheduleRunLog, ScheduleStats } from '@/types/schedule'
import { dayNumber, isoText, startOfDay, weekday } from './calendar'
import { chance } from './random'
import type { World } from './world'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

interface Definition {
  id: number
  type: ScheduleDefinition['type']
  command: string
  description: string
  cron: string
  /** Milliseconds from midnight to the first run of a day, and between two runs. */
  first: number
  every: number
}

const DEFINITIONS: readonly Definition[] = [
  ['command', 'app:sync-derivative', 'Reads the contracts that can be traded', '30 8 * * 1-5', 8.5, 24],
  ['command', 'app:sync-holidays-from-upstox', 'Reads the days on which the market rests', '0 6 * * *', 6, 24],
  ['job', 'CollectMarketFeed', 'Checks that prices keep coming', '*/30 * * * *', 0, 0.5],
  ['job', 'SendDailyReports', 'Mails each trader the results of the day', '5 16 * * 1-5', 16 + 5 / 60, 24],
  ['command', 'app:reset-peak-data', 'Begins the day with new highs and lows', '0 9 * * 1-5', 9, 24],
  ['closure', 'Clear old front-end errors', 'Keeps the last thirty days', '0 2 * * *', 2, 24],
].map(([type, command, description, cron, first, every], place) => ({
  id: place + 1,
  type: String(type),
  command: String(command),
  description: String(description),
  cron: String(cron),
  first: Number(first) * HOUR,
  every: Number(every) * HOUR,
}))

/** Runs that staff have asked for, each with the id of its definition. */
export type AskedRuns = { definition: number; at: number }[]

function logOf({ seed }: World, definition: Definition, at: number, asked = false): ScheduleRunLog {
  const place = Math.floor(at / MINUTE)
  const hasFailed = !asked && chance(seed, definition.id, place) < 0.04
  return {
    id: `${definition.id}-${at}`,
    status: hasFailed ? 'failed' : 'completed',
    started_at: isoText(at),
    duration_ms: Math.round(200 + 70_000 * chance(seed, definition.id, place, 1) ** 6),
    error_message: hasFailed ? 'The service did not answer in time.' : null,
    output: hasFailed ? null : `${definition.command}: done`,
  }
}

/** The times at which a command runs on a day. */
function timesOn(day: number, { cron, first, every }: Definition): number[] {
  if (cron.endsWith('1-5') && weekday(day) % 6 === 0) return []
  return Array.from({ length: Math.ceil((DAY - first) / every) }, (_, place) => startOfDay(day) + first + place * every)
}

function nextRun(definition: Definition, now: number, day = dayNumber(now)): number {
  return timesOn(day, definition).find((at) => at > now) ?? nextRun(definition, now, day + 1)
}

/** Today's runs, latest first. */
function runsOf(world: World, definition: Definition): ScheduleRunLog[] {
  const now = world.now()
  const today = dayNumber(now)
  const runs: { at: number; asked?: boolean }[] = timesOn(today, definition)
    .filter((at) => at <= now)
    .map((at) => ({ at }))
  for (const { definition: id, at } of world.askedRuns)
    if (id === definition.id && dayNumber(at) === today) runs.push({ at, asked: true })
  return runs.sort((one, other) => other.at - one.at).map(({ at, asked }) => logOf(world, definition, at, asked))
}

export function scheduleDefinitions(world: World): ScheduleDefinition[] {
  return DEFINITIONS.map((definition) => {
    const logs = runsOf(world, definition)
    return {
      id: definition.id,
      type: definition.type,
      command: definition.command,
      description: definition.description,
      cron_expression: definition.cron,
      last_run_status: logs[0]?.status ?? null,
      last_run_at: logs[0]?.started_at ?? null,
      next_run_at: isoText(nextRun(definition, world.now())),
      today_run_logs: logs,
    }
  })
}

export function scheduleStats(world: World): ScheduleStats {
  const logs = scheduleDefinitions(world).flatMap(({ today_run_logs }) => today_run_logs ?? [])
  const count = (status: string) => logs.filter((log) => log.status === status).length
  return {
    total_definitions: DEFINITIONS.length,
    active_definitions: DEFINITIONS.length,
    today: {
      total: logs.length,
      completed: count('completed'),
      failed: count('failed'),
      pending: count('pending'),
      running: count('running'),
    },
  }
}
