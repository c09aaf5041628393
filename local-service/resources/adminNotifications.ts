import { Hono } from 'hono'
import type { NotificationChannel } from '@/types/notification'
import { callOf, type Call, type Env } from '../http/context'
import { check, notFound } from '../http/refusal'
import { publishNotice, sendNotice, type PublishedNotice } from '../world/publishedNotices'
import { forStaff } from './staffOnly'

const CHANNELS: readonly NotificationChannel[] = ['announcement', 'bot', 'trade', 'market']

function wordsIn({ args }: Call) {
  const title = args.text('title') ?? ''
  const message = args.text('message') ?? ''
  check({
    title: (!title && 'The title is missing.') || (title.length > 255 && 'The title is too long.'),
    message: !message && 'The message is missing.',
  })
  return { title, message, is_pinned: args.flag('is_pinned') ?? false }
}

function publish(call: Call, userIds: number[] | null): number {
  const channel_type = CHANNELS.find((channel) => channel === call.args.text('channel_type'))
  check({
    channel_type: !channel_type && 'There is no such channel.',
    user_ids: userIds?.length === 0 && 'Nobody is chosen.',
  })
  if (!channel_type) return 0
  return sendNotice(call.world, publishNotice(call.world, { ...wordsIn(call), channel_type }, userIds))
}

function find({ world }: Call, id?: string): PublishedNotice {
  const found = world.publishedNotices.find(({ told }) => String(told.id) === id)
  if (!found) throw notFound('Notification')
  return found
}

/** What staff publish, below `/admin/notifications`. */
export const adminNotificationRoutes = new Hono<Env>()
  .use(forStaff)
  .post('/public', (context) => context.json({ success: true, sent_count: publish(callOf(context), null) }))
  .post('/users', (context) => {
    const call = callOf(context)
    const ids = (call.args.list('user_ids') ?? []).map(Number).filter((id) => call.world.person(id))
    return context.json({ success: true, sent_count: publish(call, ids) })
  })
  .put('/:id', (context) => {
    const call = callOf(context)
    Object.assign(find(call, context.req.param('id')).told, wordsIn(call))
    return context.json({ success: true })
  })
  .post('/:id/:turn{pin|unpin}', (context) => {
    const { id, turn } = context.req.param()
    find(callOf(context), id).told.is_pinned = turn === 'pin'
    return context.json({ success: true })
  })
  .post('/:id/republish', (context) => {
    const call = callOf(context)
    return context.json({ success: true, sent_count: sendNotice(call.world, find(call, context.req.param('id'))) })
  })
  .delete('/:id', (context) => {
    const call = callOf(context)
    const { publishedNotices } = call.world
    publishedNotices.splice(publishedNotices.indexOf(find(call, context.req.param('id'))), 1)
    return context.json({ success: true })
  })
