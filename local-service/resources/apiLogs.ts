import type { ApiLogMeta } from '@/types/apiLog'
import type { ApiLogPaths } from '@/types/remote/paths/logs'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import { botsSeenBy, eventfulFetches, fetchesOf, fetchNamed, toApiLog, toDetail } from '../world/apiLogs'
import { versionAt } from '../world/marketVersions'
import { dayNumber, parseDay } from '../world/calendar'
import { pageOf, selected } from './lists'

const VERSIONS_OFFERED = 50

export const apiLogPaths: ServesPaths<keyof ApiLogPaths> = {
  'GET /api-logs': ({ world, user, args }) => {
    const fetches = fetchesOf(world)
    const named = fetchNamed(world, args.text('market_version') ?? '')
    const eventful = args.flag('withEventsOnly') ? eventfulFetches(world, botsSeenBy(world, user)) : null
    const found = selected(fetches, args, {
      filters: {
        market_version: (at) => at === named,
        date_from: (at, value) => dayNumber(at) >= parseDay(value),
        date_to: (at, value) => dayNumber(at) <= parseDay(value),
        withEventsOnly: (at) => eventful?.has(at) ?? true,
      },
    })
    const { data, meta } = pageOf(found, args, 100)
    const available_market_versions = fetches.slice(0, VERSIONS_OFFERED).map(versionAt)
    return {
      data: data.map(toApiLog),
      meta: { ...meta, available_market_versions } satisfies ApiLogMeta,
    }
  },
  'GET /api-logs/by-market-version/:version': ({ world, user, args, at }) => {
    const fetched = fetchNamed(world, at.version)
    if (fetched === undefined) throw notFound('Market version')
    const withEventsOnly = args.flag('withEventsOnly') ?? false
    return toDetail(world, fetched, { bots: botsSeenBy(world, user), withEventsOnly })
  },
}
