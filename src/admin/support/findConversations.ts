import type { AdminSupportConversation } from '@/types/support'

/**
 * Finds the conversations that hold the text, as it was typed, in the user's name or email, the subject or the last
 * message.
 */
export function findConversations(conversations: AdminSupportConversation[], search: string) {
  if (!search.trim()) return conversations
  const wanted = search.toLowerCase()
  return conversations.filter(({ user, subject, last_message }) =>
    [user?.name, user?.email, subject, last_message].some((text) => text?.toLowerCase().includes(wanted)),
  )
}
