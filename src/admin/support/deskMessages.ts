import { toDate } from '@/shared/formats/times'
import type { AdminSupportConversation, ConversationStatus, SupportMessage } from '@/types/support'

/** A message and its side in the conversation, which is fixed when the message arrives. */
export interface DeskMessage extends SupportMessage {
  side: 'staff' | 'user'
}

/** A message that came while the desk was open, or was sent from it. */
export interface Arrival {
  message: DeskMessage
  /** Whether the message was written here. */
  isOwn: boolean
  /** The status that the message gives to its conversation. */
  status?: ConversationStatus
}

export const fromChannel = (message: SupportMessage): Arrival => {
  const isUsers = Number(message.user_id) !== 0
  return {
    message: { ...message, sender: { id: message.user_id, name: 'User' }, side: isUsers ? 'user' : 'staff' },
    isOwn: false,
    status: isUsers ? 'waiting_on_admin' : undefined,
  }
}

export const fromHere = (message: SupportMessage): Arrival => ({
  message: { ...message, sender: { id: 0, name: 'You' }, side: 'staff' },
  isOwn: true,
  status: 'waiting_on_user',
})

/**
 * Joins the messages of an answer with those that arrived at the desk. An arrived message keeps its side and its
 * sender's name there, and follows at the end if the answer lacks it.
 */
export function toThread(answered: SupportMessage[], arrivals: Arrival[]): DeskMessage[] {
  const arrived = new Map(arrivals.map((arrival) => [arrival.message.id, arrival]))
  const thread = answered.map((message): DeskMessage => {
    const known = arrived.get(message.id)
    arrived.delete(message.id)
    if (!known) return { ...message, side: message.sender ? 'staff' : 'user' }
    const { sender, side } = known.message
    return { ...message, sender: known.isOwn ? sender : (message.sender ?? sender), side }
  })
  return [...thread, ...[...arrived.values()].map(({ message }) => message)]
}

/**
 * Adds a message once and in its place, whichever way it came first: ids rise with time. A second copy only counts if it
 * tells that the message was written here.
 */
export function addToThread(thread: DeskMessage[], { message, isOwn }: Arrival): void {
  const place = thread.findIndex(({ id }) => id === message.id)
  if (place < 0) thread.push(message)
  else if (isOwn) thread[place] = message
  thread.sort((one, other) => one.id - other.id)
}

const timeOf = (time?: string | null) => toDate(time)?.getTime() ?? 0

/** How far a message is ahead of the last one that its conversation knows of, in milliseconds. */
export const aheadOf = (conversation: AdminSupportConversation, { message }: Arrival) =>
  timeOf(message.created_at) - timeOf(conversation.last_message_at)

/**
 * Tells whether a conversation knows nothing of a message yet. Its times may lack milliseconds: less than a second
 * apart counts as equal.
 */
export const isMissedBy = (conversation: AdminSupportConversation, arrival: Arrival) =>
  aheadOf(conversation, arrival) >= 1000

export function bringUpToDate(conversation: AdminSupportConversation, { message, status }: Arrival): void {
  conversation.last_message = message.message
  conversation.last_message_at = message.created_at
  conversation.updated_at = message.created_at
  if (status) conversation.status = status
}
