import { useEventListener } from '@vueuse/core'
import { uid } from 'quasar'
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { pathCall } from '@/app/pathCall'
import { ServiceFailure, accepted, failureBody, failureStatus, logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { storedJson } from '@/shared/page/storedJson'
import type { AiAnswer } from '@/types/assistant'

export interface AiChatMessage {
  id: string
  role: 'user' | 'assistant'
  /** Markdown. */
  content: string
  /** Milliseconds since 1970. */
  timestamp: number
  error?: boolean
  mcpConnected?: unknown
  toolCallsMade?: unknown
  model?: unknown
}

const MESSAGES_KEY = 'ai_chat_messages'
const STORED_MESSAGES = 30
const HISTORY_MESSAGES = 20
/** In milliseconds. The assistant may look many things up before it answers. */
const TIMEOUT = 130_000

const isMessage = (value: unknown): value is AiChatMessage =>
  isRecord(value) && typeof value.role === 'string' && typeof value.content === 'string'

const isList = (value: unknown): value is unknown[] => Array.isArray(value)

function failureReply(error: unknown): string {
  if (error instanceof ServiceFailure && error.timedOut) {
    return 'The request timed out. Please try a shorter message or try again later.'
  }
  const status = failureStatus(error) ?? 0
  if (status === 422) {
    const texts = failureBody(error)?.errors?.message
    return Array.isArray(texts) ? texts.join('. ') : (texts ?? 'Invalid request.')
  }
  if (status === 401 || status === 403) return 'You are not authorized. Please log out and log back in.'
  if (status >= 500) return 'The AI service is currently unavailable. Please try again later.'
  return 'Sorry, something went wrong. Please try again.'
}

/** Asks the assistant. The fields of the answer stand at its top or in its `data`. */
async function ask(message: string, history: Pick<AiChatMessage, 'role' | 'content'>[]): Promise<AiAnswer> {
  const { data, ...rest } = await pathCall('POST /admin/ai-chat/ask', {
    body: { message, history },
    timeout: TIMEOUT,
    takesRefusal: true,
  })
  const answer = { ...data, ...rest }
  return answer.reply ? answer : accepted(answer)
}

const storedMessages = () => storedJson(MESSAGES_KEY, isList, []).slice(-STORED_MESSAGES).filter(isMessage)

/** The administrators' conversation with the assistant, kept in the browser over reloads. */
export const useAdminAiChatStore = defineStore('adminAiChatStore', () => {
  const messages = ref(storedMessages())
  const loading = ref(false)
  const panelOpen = ref(false)

  const historyForApi = computed(() =>
    messages.value
      .filter(({ role }) => role === 'user' || role === 'assistant')
      .slice(-HISTORY_MESSAGES)
      .map(({ role, content }) => ({ role, content })),
  )

  /** Adds the messages that another tab has written in the same conversation. */
  function takeOthers(): void {
    const known = new Set(messages.value.map(({ id }) => id))
    const others = storedMessages().filter(({ id }) => !known.has(id))
    if (others.length)
      messages.value = [...messages.value, ...others].sort((one, other) => one.timestamp - other.timestamp)
  }
  useEventListener('storage', ({ key, newValue }) => {
    if (key !== MESSAGES_KEY) return
    if (newValue === null) messages.value = []
    else takeOthers()
  })

  function add(message: Omit<AiChatMessage, 'id' | 'timestamp'>): void {
    takeOthers()
    messages.value.push({ id: uid(), timestamp: Date.now(), ...message })
    try {
      localStorage.setItem(MESSAGES_KEY, JSON.stringify(messages.value.slice(-STORED_MESSAGES)))
    } catch {
      // Without storage the conversation is held until the page is left.
    }
  }

  async function sendMessage(text: string): Promise<void> {
    const sameSession = sessionGuard()
    const content = text.trim()
    add({ role: 'user', content })
    loading.value = true
    try {
      const answer = await ask(content, historyForApi.value.slice(0, -1))
      if (!sameSession()) return
      add({
        role: 'assistant',
        content: answer.reply || 'No response received.',
        error: answer.error === true,
        mcpConnected: answer.mcp_connected,
        toolCallsMade: answer.tool_calls_made,
        model: answer.model,
      })
    } catch (error) {
      logFailure(error, '[AdminAiChat] Error sending message:')
      // A refused session has ended by now, and the reason belongs in the conversation.
      if (sameSession() || failureStatus(error) === 401) {
        add({ role: 'assistant', content: failureReply(error), error: true })
      }
    } finally {
      loading.value = false
    }
  }

  function clearMessages(): void {
    messages.value = []
    try {
      localStorage.removeItem(MESSAGES_KEY)
    } catch {
      // The next message overwrites what is stored.
    }
  }

  function togglePanel(): void {
    panelOpen.value = !panelOpen.value
  }

  function closePanel(): void {
    panelOpen.value = false
  }

  return { messages, loading, panelOpen, historyForApi, sendMessage, clearMessages, togglePanel, closePanel }
})
