import type { ActionAnswer } from '../../api'
import type { AiAnswer, AiServiceMessage } from '../../assistant'

/** By the number of a message: those after it, or some before it. */
interface HistoryQuery {
  since?: number
  before?: number
  limit?: number
}

/** The users' assistant: a question is accepted at once and answered later. */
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
