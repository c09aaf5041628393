import type { ActionAnswer } from '../../api'
import type { AiAnswer, AiServiceMessage } from '../../assistant'

/**
 * A part of the conversation: all messages after the one with the number `since`, or some before the one with the
 * number `before`.
 */
interface HistoryQuery {
  since?: number
  before?: number
  limit?: number
}

/** Requests to the users' assistant. A question is accepted at once and answered later. */
export interface UserAiChatPaths {
  'GET /ai-chat/history': (query: HistoryQuery) => { messages?: AiServiceMessage[]; has_more?: boolean }
  'POST /ai-chat/ask': (question: { message: string }) => { message?: Partial<AiServiceMessage> }
  'DELETE /ai-chat/messages': () => ActionAnswer
}

export interface AdminAiChatPaths {
  'POST /admin/ai-chat/ask': (question: {
    message: string
    history: { role: 'user' | 'assistant'; content: string }[]
  }) => AiAnswer & { data?: AiAnswer }
}
