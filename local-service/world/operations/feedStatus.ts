import { FEED_TYPES } from '@/shared/catalogues/feedTypes'
import type { FeedHub, FeedManagerStatus, FeedQueueStatistics, FeedStatistics } from '@/types/marketFeed'
import { fetchesOf } from '../apiLogs'
import { versionAt } from '../marketVersions'
import { isoText } from '../calendar'
import { instrumentsOf } from '../derivatives'
import type { World } from '../world'
import { pendingAt } from './backlog'
import { feedProgram } from './feed'
import { isValid } from './feedTokens'
import { CURRENT_MACHINE } from './machines'
import { instancesOf, upSince } from './supervisor'

const DAY = 86_400_000
const BUFFER = 5_000
const MESSAGES_PER_SECOND = 14
const JOBS_PER_MINUTE = 300

/** How many instruments of each kind the store knows. */
export function instrumentCounts(world: World) {
  const instruments = instrumentsOf(world)
  const expired = instruments.filter(({ isExpired }) => isExpired)
  const indices = instruments.filter(({ contract }) => !contract).length
  return {
    total: instruments.length,
    active: instruments.length - expired.length,
    expired: expired.length,
    options_count: instruments.length - indices,
    indices_count: indices,
  }
}

function hubOf(world: World): FeedHub {
  const fetches = fetchesOf(world)
  const [latest] = fetches
  const version = latest === undefined ? '' : versionAt(latest)
  const derivatives = instrumentCounts(world)
  return {
    machine_type: 'Hub',
    machine_id: CURRENT_MACHINE.key,
    market_open: true,
    market_started_today: true,
    market_version: version,
    market_version_short: version.slice(0, 11),
    derivatives,
    sync: {
      last_upsert_at: latest === undefined ? null : isoText(world.now() - (world.time() - latest)),
      updated_last_24h: fetches.filter((at) => at > world.time() - DAY).length * derivatives.active,
    },
  }
}

function statisticsOf(world: World, uptime: number): FeedStatistics {
  const { type, tokens } = world.operations.feed
  const isHealthy = uptime > 0 && tokens.some((token) => token.isActive && isValid(token, world.now()))
  return {
    messages_received: uptime * MESSAGES_PER_SECOND,
    buffer_size: Math.min(BUFFER, pendingAt(world, feedProgram(world), world.now())),
    buffer_limit: BUFFER,
    ...(type === 'hybrid' && {
      fallback_stats: {
        web_socket_healthy: isHealthy,
        api_standby: uptime > 0,
        in_fallback: uptime > 0 && !isHealthy,
        fallback_count: Number(uptime > 0 && !isHealthy),
      },
    }),
  }
}

export function feedStatus(world: World): FeedManagerStatus {
  const { type, actions } = world.operations.feed
  const since = upSince(world, feedProgram(world))
  const uptime = since === null ? 0 : Math.floor((world.now() - since) / 1000)
  return {
    status: {
      type,
      status: {
        running: since !== null,
        type_label: FEED_TYPES.find(({ value }) => value === type)?.label,
        uptime_seconds: uptime,
      },
    },
    statistics: statisticsOf(world, uptime),
    hub: hubOf(world),
    action_logs: actions,
  }
}

export function feedQueue(world: World): FeedQueueStatistics {
  const program = feedProgram(world)
  const isRunning = upSince(world, program) !== null
  return {
    queues: {
      market_feed: {
        name: program.queue,
        stats: { pending: pendingAt(world, program, world.now()), failed_total: program.failedJobs },
        workers_active_indicator: isRunning ? instancesOf(program) : 0,
        workers_configured: instancesOf(program),
        throughput_estimate: isRunning ? JOBS_PER_MINUTE : 0,
      },
    },
  }
}
