import { Hono, type Context } from 'hono'
import { FEED_TYPES } from '@/shared/feedTypes'
import type { MachineFeedType } from '@/types/marketFeed'
import { callOf, type Env } from '../http/context'
import { check, notFound, Refusal } from '../http/refusal'
import { isoText } from '../world/calendar'
import { feedProgram, recordAction } from '../world/operations/feed'
import { clean, COUNTS, forceUpdate } from '../world/operations/feedActions'
import { feedQueue, feedStatus } from '../world/operations/feedStatus'
import { toFeedToken } from '../world/operations/feedTokens'
import { CURRENT_MACHINE } from '../world/operations/machines'
import { isUp, startProgram, stopProgram } from '../world/operations/supervisor'
import type { World } from '../world/world'
import { forStaff } from './staffOnly'

function machineFeedType({ operations }: World): MachineFeedType {
  const { type, chosenAt } = operations.feed
  const { label = '', description = '' } = FEED_TYPES.find(({ value }) => value === type) ?? {}
  return {
    ...{ machine_id: CURRENT_MACHINE.key, type, label, description },
    source: chosenAt === null ? 'config' : 'database',
    updated_at: chosenAt === null ? null : isoText(chosenAt),
  }
}

function tokenOf(context: Context<Env>) {
  const { world } = callOf(context)
  const token = world.operations.feed.tokens.find(({ id }) => id === Number(context.req.param('id')))
  if (!token) throw notFound('Token')
  return token
}

const tokenRoutes = new Hono<Env>()
  .get('/', (context) => {
    const { world } = callOf(context)
    return context.json({ tokens: world.operations.feed.tokens.map((token) => toFeedToken(token, world.now())) })
  })
  .post('/', (context) => {
    const { world, args } = callOf(context)
    const name = args.text('name')
    check({ name: !name && 'The name is required.' })
    world.operations.feed.tokens.push({
      ...{ id: world.nextId(), name: name ?? '', uid: args.text('provider_uid') },
      ...{ isActive: args.flag('is_active') ?? true, hasToken: args.has('access_token') },
      ...{ renewedAt: world.now(), calls: 0 },
    })
    return context.json({ success: true })
  })
  .put('/:id', (context) => {
    const { world, args } = callOf(context)
    const token = tokenOf(context)
    const name = args.text('name')
    check({ name: !name && 'The name is required.' })
    Object.assign(token, { name, uid: args.text('provider_uid'), isActive: args.flag('is_active') ?? token.isActive })
    if (args.has('access_token')) Object.assign(token, { hasToken: true, renewedAt: world.now() })
    return context.json({ success: true })
  })
  .delete('/:id', (context) => {
    const { feed } = callOf(context).world.operations
    const token = tokenOf(context)
    feed.tokens = feed.tokens.filter((one) => one !== token)
    return context.json({ success: true })
  })
  .post('/:id/toggle-active', (context) => {
    const token = tokenOf(context)
    token.isActive = !token.isActive
    return context.json({ success: true })
  })

/** Below `/admin/market-feed-manager`. */
export const marketFeedRoutes = new Hono<Env>()
  .use(forStaff)
  .get('/status', (context) => context.json(feedStatus(callOf(context).world)))
  .get('/queue-status', (context) => {
    const { stats } = feedQueue(callOf(context).world).queues?.market_feed ?? {}
    return context.json({ queues: { market_feed: { pending: stats?.pending, failed: stats?.failed_total } } })
  })
  .get('/queue-stats-detailed', (context) => context.json(feedQueue(callOf(context).world)))
  .get('/machine-feed-type', (context) => context.json(machineFeedType(callOf(context).world)))
  .post('/:wish{start|stop}', (context) => {
    const { world, user } = callOf(context)
    const wish = context.req.param('wish')
    const program = feedProgram(world)
    if (isUp(world, program) === (wish === 'start'))
      throw new Refusal(409, { message: `The feed is already ${wish === 'start' ? 'running' : 'stopped'}.` })
    if (wish === 'start') startProgram(world, program)
    else stopProgram(world, program)
    recordAction(world, user.name, { action: wish })
    return context.json({ success: true })
  })
  .post('/switch/:type', (context) => {
    const { world, user } = callOf(context)
    const type = FEED_TYPES.find(({ value }) => value === context.req.param('type'))?.value
    if (!type) throw notFound('Feed type')
    Object.assign(world.operations.feed, { type, chosenAt: world.now() })
    recordAction(world, user.name, { action: 'switch-type', scope: type })
    return context.json({ success: true })
  })
  .get('/count/:what', (context) => {
    const what = context.req.param('what')
    const count = Object.hasOwn(COUNTS, what) ? COUNTS[what] : undefined
    if (!count) throw notFound('Count')
    return context.json(count(callOf(context).world))
  })
  .post('/actions/force-update/:scope{all|indices}', (context) => {
    const { world, user } = callOf(context)
    forceUpdate(world, user.name, context.req.param('scope') === 'all' ? 'all' : 'indices')
    return context.json({ success: true })
  })
  .post('/actions/clean/:scope{all|expired}', (context) => {
    const { world, user } = callOf(context)
    clean(world, user.name, context.req.param('scope') === 'all' ? 'all' : 'expired')
    return context.json({ success: true })
  })
  .route('/tokens', tokenRoutes)
  .post('/admin-accounts/:id/refresh-token', (context) => {
    const token = tokenOf(context)
    Object.assign(token, { hasToken: true, renewedAt: callOf(context).world.now(), calls: 0 })
    return context.json({ success: true })
  })
