import type { SupportMessage } from '@/types/support'
import type { Conversation, World } from './world'

export function openConversation(world: World, userId: number, subject: string): Conversation {
  const conversation: Conversation = { id: world.nextId(), userId, subject, status: 'open', messages: [] }
  world.conversations.unshift(conversation)
  return conversation
}

/** Adds a message of the user or, with any other author, of the support team, and tells everybody in the chat. */
export function addMessage(
  world: World,
  conversation: Conversation,
  author: number,
  given: Partial<SupportMessage>,
): SupportMessage {
  const created_at = new Date(world.now()).toISOString()
  const message: SupportMessage = {
    id: world.nextId(),
    conversation_id: conversation.id,
    user_id: author,
    message: null,
    created_at,
    ...given,
  }
  conversation.messages.push(message)
  Object.assign(conversation, {
    status: author === conversation.userId ? 'waiting_on_admin' : 'waiting_on_user',
    last_message: message.message,
    last_message_at: created_at,
    updated_at: created_at,
  })
  world.tell(`private-support.conversation.${conversation.id}`, 'SupportMessageCreated', () => ({ message }))
  return message
}
