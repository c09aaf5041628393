import type { Tone } from '@/shared/formats/tones'
import type { SupportConversation } from '@/types/support'

export const STATUSES: Record<string, { label: string; tone: Tone }> = {
  open: { label: 'Open', tone: 'profit' },
  waiting_on_admin: { label: 'Awaiting support', tone: 'warn' },
  waiting_on_user: { label: 'Awaiting you', tone: 'info' },
  closed: { label: 'Resolved', tone: 'neutral' },
}

export type ConversationFilter = 'all' | 'active' | 'awaiting' | 'closed'

export const FILTERS: { value: ConversationFilter; label: string; passes: (talk: SupportConversation) => boolean }[] = [
  { value: 'all', label: 'All', passes: () => true },
  { value: 'active', label: 'Active', passes: ({ status }) => status !== 'closed' },
  { value: 'awaiting', label: 'Awaiting you', passes: ({ status }) => status === 'waiting_on_user' },
  { value: 'closed', label: 'Resolved', passes: ({ status }) => status === 'closed' },
]

/** Finds the conversations that pass the filter and hold the text in their subject, last message or number. */
export function findConversations(
  conversations: SupportConversation[],
  filter: ConversationFilter,
  search: string,
): SupportConversation[] {
  const wanted = search.trim().toLowerCase()
  const passes = FILTERS.find(({ value }) => value === filter)?.passes
  return conversations.filter(
    (talk) =>
      passes?.(talk) &&
      [talk.subject, talk.last_message, String(talk.id)].some((text) => text?.toLowerCase().includes(wanted)),
  )
}
