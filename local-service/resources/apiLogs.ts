import { Hono } from 'hono'
import type { ApiLogMeta } from '@/types/apiLog'
import { callOf, type Env } from '../http/context'
import { notFound } from '../http/refusal'
import { botsSeenBy, eventfulFetches, fetchesOf, fetchNamed, toApiLog, toDetail } from '../world/apiLogs'
import { versionAt } from '../world/marketVersions'
import { dayNumber, parseDay } from '../world/calendar'
import { pageOf, selected } from './lists'

const VERSIONS_OFFERED = 50

export const apiLogRoutes = new Hono<Env>()
  .get('/', (context) => {
    const { world, user, args } = callOf(context)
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
    return context.json({
      data: data.map(toApiLog),
      meta: { ...meta, available_market_versions } satisfies ApiLogMeta,
    })
  })

  .get('/by-market-version/:version', (context) => {
    const { world, user, args } = callOf(context)
    const at = fetchNamed(world, context.req.param('version'))
    if (at === undefined) throw notFound('Market version')
    const withEventsOnly = args.flag('withEventsOnly') ?? false
    return context.json(toDetail(world, at, { bots: botsSeenBy(world, user), withEventsOnly }))
  })
