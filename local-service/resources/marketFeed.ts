import { FEED_TYPES } from '@/shared/catalogues/feedTypes'
import type { MachineFeedType } from '@/types/marketFeed'
import type { FeedTokenPaths, MarketFeedPaths } from '@/types/remote/paths/operations'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound, Refusal } from '../http/refusal'
import { isoText } from '../world/calendar'
import { feedProgram, recordAction } from '../world/operations/feed'
import { clean, COUNTS, forceUpdate } from '../world/operations/feedActions'
import { feedQueue, feedStatus } from '../world/operations/feedStatus'
import { toFeedToken } from '../world/operations/feedTokens'
import { CURRENT_MACHINE } from '../world/operations/machines'
import { isUp, startProgram, stopProgram } from '../world/operations/supervisor'
import type { World } from '../world/world'

function machineFeedType({ operations }: World): MachineFeedType {
  const { type, chosenAt } = operations.feed
  const { label = '', description = '' } = FEED_TYPES.find(({ value }) => value === type) ?? {}
  return {
    machine_id: CURRENT_MACHINE.key,
    type,
    label,
    description,
    source: chosenAt === null ? 'config' : 'database',
    updated_at: chosenAt === null ? null : isoText(chosenAt),
  }
}

function tokenOf({ world }: Call, id: string) {
  const token = world.operations.feed.tokens.find((one) => String(one.id) === id)
  if (!token) throw notFound('Token')
  return token
}

function power({ world, user }: Call, wish: 'start' | 'stop') {
  const program = feedProgram(world)
  if (isUp(world, program) === (wish === 'start'))
    throw new Refusal(409, { message: `The feed is already ${wish === 'start' ? 'running' : 'stopped'}.` })
  if (wish === 'start') startProgram(world, program)
  else stopProgram(world, program)
  recordAction(world, user.name, { action: wish })
  return { success: true }
}

function nameIn({ args }: Call): string {
  const name = args.text('name') ?? ''
  check({ name: !name && 'The name is required.' })
  return name
}

/** The brokers' access tokens that the feed uses. */
const tokenPaths: ServesPaths<keyof FeedTokenPaths> = {
  'GET /admin/market-feed-manager/tokens': ({ world }) => ({
    tokens: world.operations.feed.tokens.map((token) => toFeedToken(token, world.now())),
  }),
  'POST /admin/market-feed-manager/tokens': (call) => {
    const { world, args } = call
    world.operations.feed.tokens.push({
      id: world.nextId(),
      name: nameIn(call),
      uid: args.text('provider_uid'),
      isActive: args.flag('is_active') ?? true,
      hasToken: args.has('access_token'),
      renewedAt: world.now(),
      calls: 0,
    })
    return { success: true }
  },
  'PUT /admin/market-feed-manager/tokens/:id': (call) => {
    const { world, args, at } = call
    const token = tokenOf(call, at.id)
    const isActive = args.flag('is_active') ?? token.isActive
    token.name = nameIn(call)
    token.uid = args.text('provider_uid')
    token.isActive = isActive
    if (args.has('access_token')) {
      token.hasToken = true
      token.renewedAt = world.now()
    }
    return { success: true }
  },
  'DELETE /admin/market-feed-manager/tokens/:id': (call) => {
    const { feed } = call.world.operations
    const token = tokenOf(call, call.at.id)
    feed.tokens = feed.tokens.filter((one) => one !== token)
    return { success: true }
  },
  'POST /admin/market-feed-manager/tokens/:id/toggle-active': (call) => {
    const token = tokenOf(call, call.at.id)
    token.isActive = !token.isActive
    return { success: true }
  },
  'POST /admin/market-feed-manager/admin-accounts/:id/refresh-token': (call) => {
    Object.assign(tokenOf(call, call.at.id), { hasToken: true, renewedAt: call.world.now(), calls: 0 })
    return { success: true }
  },
}

export const marketFeedPaths: ServesPaths<keyof MarketFeedPaths> = {
  ...tokenPaths,
  'GET /admin/market-feed-manager/status': ({ world }) => feedStatus(world),
  'GET /admin/market-feed-manager/queue-status': ({ world }) => {
    const { stats } = feedQueue(world).queues?.market_feed ?? {}
    return { queues: { market_feed: { pending: stats?.pending, failed: stats?.failed_total } } }
  },
  'GET /admin/market-feed-manager/queue-stats-detailed': ({ world }) => feedQueue(world),
  'GET /admin/market-feed-manager/machine-feed-type': ({ world }) => machineFeedType(world),
  'POST /admin/market-feed-manager/start': (call) => power(call, 'start'),
  'POST /admin/market-feed-manager/stop': (call) => power(call, 'stop'),
  'POST /admin/market-feed-manager/switch/:type': ({ world, user, at }) => {
    const type = FEED_TYPES.find(({ value }) => value === at.type)?.value
    if (!type) throw notFound('Feed type')
    const { feed } = world.operations
    feed.type = type
    feed.chosenAt = world.now()
    recordAction(world, user.name, { action: 'switch-type', scope: type })
    return { success: true }
  },
  'GET /admin/market-feed-manager/count/:what': ({ world, at: { what } }) => {
    const count = Object.hasOwn(COUNTS, what) ? COUNTS[what] : undefined
    if (!count) throw notFound('Count')
    return count(world)
  },
  'POST /admin/market-feed-manager/actions/force-update/:scope': ({ world, user, at }) => {
    forceUpdate(world, user.name, at.scope === 'all' ? 'all' : 'indices')
    return { success: true }
  },
  'POST /admin/market-feed-manager/actions/clean/:scope': ({ world, user, at }) => {
    clean(world, user.name, at.scope === 'all' ? 'all' : 'expired')
    return { success: true }
  },
}
