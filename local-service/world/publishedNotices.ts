import type { Notification } from '@/types/notification'
import { isStaff } from './people'
import type { World } from './world'

type Told = Omit<Notification, 'is_read' | 'read_at'>

/** A notice that staff have published: one record for all its readers. */
export interface PublishedNotice {
  told: Told
  /** The readers; null for everybody. */
  userIds: readonly number[] | null
  /** The time at which each user read the notice, by user id. */
  readAt: Map<number, string>
  /** The users who have deleted the notice from their lists. */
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

/** Sends the notice to all its readers as a new one. Returns their number. */
export function sendNotice(world: World, { told, userIds, readAt, droppedBy }: PublishedNotice): number {
  readAt.clear()
  droppedBy.clear()
  const payload = () => ({ notification: { ...told, is_read: false, read_at: null } })
  const channels = userIds?.map((id) => `private-user.${id}`) ?? [`notifications.${told.channel_type}`]
  for (const channel of channels) world.tell(channel, 'notification.created', payload)
  return userIds?.length ?? world.people.length + world.crowd().length
}

/** The notice as one user sees it. Staff also see notices for others, which count as read for them. */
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
