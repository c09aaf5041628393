import type { Notification } from '@/types/notification'
import { isStaff } from './people'
import type { World } from './world'

type Told = Omit<Notification, 'is_read' | 'read_at'>

/** One record for all who are told: it holds who has read it. */
export interface PublishedNotice {
  told: Told
  /** Null for everybody. */
  userIds: readonly number[] | null
  /** When, by user id. */
  readAt: Map<number, string>
  /** Who has deleted it from their own list. */
  droppedBy: Set<number>
}

type Draft = Pick<Notification, 'title' | 'message' | 'channel_type' | 'is_pinned'> & Partial<Told>

export function publishNotice(world: World, draft: Draft, userIds: readonly number[] | null): PublishedNotice {
  const told = {
    id: world.nextId(),
    created_at: new Date(world.now()).toISOString(),
    data: { type: 'regular' },
    ...draft,
  }
  const notice = { told, userIds, readAt: new Map<number, string>(), droppedBy: new Set<number>() }
  world.publishedNotices.unshift(notice)
  return notice
}

/** Tells everybody it is for, at once and as something new. */
export function sendNotice(world: World, { told, userIds, readAt, droppedBy }: PublishedNotice): number {
  readAt.clear()
  droppedBy.clear()
  const payload = () => ({ notification: { ...told, is_read: false, read_at: null } })
  const channels = userIds?.map((id) => `private-user.${id}`) ?? [`notifications.${told.channel_type}`]
  for (const channel of channels) world.tell(channel, 'notification.created', payload)
  return userIds?.length ?? world.people.length + world.crowd().length
}

/** As one person sees it. Staff see also what was meant for others, and have nothing left to read there. */
export function noticeFor({ told, userIds, readAt }: PublishedNotice, userId: number): Notification {
  const isMeant = !userIds || userIds.includes(userId)
  const read_at = readAt.get(userId) ?? (isMeant ? null : told.created_at)
  return { ...told, is_read: read_at !== null, read_at }
}

export function publishedFor(world: World, userId: number): PublishedNotice[] {
  const person = world.person(userId)
  return world.publishedNotices.filter(
    ({ userIds, droppedBy }) =>
      !droppedBy.has(userId) && (!userIds || userIds.includes(userId) || (person && isStaff(person))),
  )
}
