import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'
import type { AiChatMessage } from './aiMessages'

const MOST_MESSAGES = 50

const keyOf = (userId: string) => `user_ai_chat_messages_${userId || 'anon'}`

const isList = (value: unknown): value is unknown[] => Array.isArray(value)

const isMessage = (value: unknown): value is AiChatMessage =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  (value.role === 'user' || value.role === 'assistant') &&
  typeof value.content === 'string'

/** Returns the end of the conversation, which the browser keeps so that it shows at once on the next visit. */
export const storedMessages = (userId: string): AiChatMessage[] =>
  storedJson(keyOf(userId), isList, []).slice(-MOST_MESSAGES).filter(isMessage)

export function storeMessages(userId: string, messages: AiChatMessage[]): void {
  try {
    localStorage.setItem(keyOf(userId), JSON.stringify(messages.slice(-MOST_MESSAGES)))
  } catch {
    // Without storage the conversation is held until the page is left.
  }
}

export function forgetMessages(userId: string): void {
  try {
    localStorage.removeItem(keyOf(userId))
  } catch {
    // The next message overwrites what is stored.
  }
}
