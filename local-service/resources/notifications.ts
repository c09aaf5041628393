import { Hono } from 'hono'
import type { Notification } from '@/types/notification'
import { callOf, type Call, type Env } from '../http/context'
import { notFound } from '../http/refusal'
import type { OwnNotification } from '../world/world'
import { pageOf } from './lists'

const own = ({ world, user }: Call) => world.notifications.filter(({ userId }) => userId === user.id)
const unread = (notifications: Notification[]) => notifications.filter((notification) => !notification.is_read)

function find(call: Call, id: string): OwnNotification {
  const found = own(call).find((notification) => String(notification.id) === id)
  if (!found) throw notFound('Notification')
  return found
}

function markRead({ world }: Call, notifications: Notification[]): void {
  const read_at = new Date(world.now()).toISOString()
  for (const notification of unread(notifications)) Object.assign(notification, { is_read: true, read_at })
}

export const notificationRoutes = new Hono<Env>()
  .get('/', (context) => {
    const call = callOf(context)
    const all = own(call)
    const { data, meta } = pageOf(all, call.args, 100)
    return context.json({ data, meta: { ...meta, unread_count: unread(all).length } })
  })
  .get('/unread-count', (context) => context.json({ unread_count: unread(own(callOf(context))).length }))
  .post('/mark-all-read', (context) => {
    const call = callOf(context)
    markRead(call, own(call))
    return context.json({ success: true })
  })
  .get('/:id', (context) => context.json({ data: find(callOf(context), context.req.param('id')) }))
  .post('/:id/mark-read', (context) => {
    const call = callOf(context)
    const notification = find(call, context.req.param('id'))
    markRead(call, [notification])
    return context.json({ notification })
  })
  .delete('/:id', (context) => {
    const call = callOf(context)
    const { notifications } = call.world
    notifications.splice(notifications.indexOf(find(call, context.req.param('id'))), 1)
    return context.json({ success: true })
  })
