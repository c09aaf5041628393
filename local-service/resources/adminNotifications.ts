import type { NotificationChannel } from '@/types/notification'
import type { AdminNotificationPaths } from '@/types/remote/paths/notifications'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound } from '../http/refusal'
import { publishNotice, sendNotice, type PublishedNotice } from '../world/publishedNotices'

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

function find({ world }: Call, id: string): PublishedNotice {
  const found = world.publishedNotices.find(({ told }) => String(told.id) === id)
  if (!found) throw notFound('Notification')
  return found
}

function turnPin(call: Call, id: string, isPinned: boolean) {
  find(call, id).told.is_pinned = isPinned
  return { success: true }
}

/** Notifications that the staff publish. */
export const adminNotificationPaths: ServesPaths<keyof AdminNotificationPaths> = {
  'POST /admin/notifications/public': (call) => ({ success: true, sent_count: publish(call, null) }),
  'POST /admin/notifications/users': (call) => {
    const ids = (call.args.list('user_ids') ?? []).map(Number).filter((id) => call.world.person(id))
    return { success: true, sent_count: publish(call, ids) }
  },
  'PUT /admin/notifications/:id': (call) => {
    Object.assign(find(call, call.at.id).told, wordsIn(call))
    return { success: true }
  },
  'POST /admin/notifications/:id/pin': (call) => turnPin(call, call.at.id, true),
  'POST /admin/notifications/:id/unpin': (call) => turnPin(call, call.at.id, false),
  'POST /admin/notifications/:id/republish': (call) => ({
    success: true,
    sent_count: sendNotice(call.world, find(call, call.at.id)),
  }),
  'DELETE /admin/notifications/:id': (call) => {
    const { publishedNotices } = call.world
    publishedNotices.splice(publishedNotices.indexOf(find(call, call.at.id)), 1)
    return { success: true }
  },
}
