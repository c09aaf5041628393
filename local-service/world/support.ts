import type { ConversationStatus, SupportMessage } from '@/types/support'
import { notify } from './notices'
import { supportReply, userReply } from './supportReplies'
import type { Conversation, World } from './world'

/** The author of the support team's messages, whichever of its members wrote them. */
export const SUPPORT_TEAM = 0

const SECOND = 1000

const supportChannel = (conversation: Conversation) => `private-support.conversation.${conversation.id}`

/** Whether the user has this conversation open: staff listen to it too, but not to the user's own channel. */
const isReadByUser = (world: World, conversation: Conversation) =>
  world.isHeardTogether([supportChannel(conversation), `private-user.${conversation.userId}`])

export function openConversation(world: World, userId: number, subject: string): Conversation {
  const conversation: Conversation = { id: world.nextId(), userId, subject, status: 'open', messages: [] }
  world.conversations.unshift(conversation)
  return conversation
}

const statusAfter = (conversation: Conversation, author: number): ConversationStatus =>
  author === conversation.userId ? 'waiting_on_admin' : 'waiting_on_user'

/** Adds a message of the user or of the support team, and sends it to everybody who has the chat open. */
export function addMessage(
  world: World,
  conversation: Conversation,
  author: number,
  given: Partial<SupportMessage>,
): SupportMessage {
  const message: SupportMessage = {
    id: world.nextId(),
    conversation_id: conversation.id,
    user_id: author,
    message: null,
    created_at: new Date(world.now()).toISOString(),
    ...given,
  }
  conversation.messages.push(message)
  conversation.status = statusAfter(conversation, author)
  conversation.last_message = message.message
  conversation.last_message_at = message.created_at
  conversation.updated_at = message.created_at
  world.tell(supportChannel(conversation), 'SupportMessageCreated', () => ({ message }))
  return message
}

/** Adds an answer of the support team and notifies the user, on whatever screen they are. */
export function answer(world: World, conversation: Conversation, given: Partial<SupportMessage>): SupportMessage {
  const message = addMessage(world, conversation, SUPPORT_TEAM, given)
  // In the open conversation the user sees the answer itself.
  if (isReadByUser(world, conversation)) return message
  const about = conversation.subject
    ? `“${conversation.subject}”: open the chat to read it.`
    : 'Open the chat to read it.'
  notify(world, conversation.userId, { title: 'Support has answered', message: about, channel_type: 'announcement' })
  return message
}

/** Has somebody read the last message, write and answer, unless another message comes first. */
function replySoon(world: World, conversation: Conversation, last: SupportMessage, write: () => unknown): void {
  const isOpen = () =>
    world.conversations.includes(conversation) &&
    conversation.status !== 'closed' &&
    conversation.messages.at(-1) === last
  world.later(2 * SECOND, () => {
    if (!isOpen()) return
    const payload = { conversation_id: conversation.id }
    world.tell(supportChannel(conversation), 'SupportUserTyping', () => payload)
  })
  world.later(5 * SECOND, () => {
    if (!isOpen()) return
    write()
  })
}

/** Has the support team answer a question, unless one of the staff is faster. */
export const answerSoon = (world: World, conversation: Conversation, question: SupportMessage): void =>
  replySoon(world, conversation, question, () => answer(world, conversation, supportReply(question.message ?? '')))

/** Has the user answer a message of the staff. */
export const goOnSoon = (world: World, conversation: Conversation, reply: SupportMessage): void =>
  replySoon(world, conversation, reply, () =>
    addMessage(world, conversation, conversation.userId, { message: userReply(conversation.messages.length) }),
  )
