import { uid } from 'quasar'
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { pathCall } from '@/app/pathCall'
import { getRealtimeClient, type RealtimeChannel, type RealtimeClient } from '@/app/realtime'
import { failureBody, failureStatus, hasUnknownOutcome, logFailure } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { oneAtATime } from '@/shared/loads/oneAtATime'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME } from '@/shared/steps/useAction'
import { useAuthStore } from '@/stores/authStore'
import { holdsUserData } from '@/stores/userData'
import type { AiServiceMessage } from '@/types/assistant'
import {
  awaitsAnswer,
  fromService,
  inOrder,
  merge,
  newestNumber,
  numbered,
  oldestNumber,
  onlyHere,
  type AiChatMessage,
} from './aiMessages'
import { forgetMessages, storedMessages, storeMessages } from './messageCache'

const LATEST = 5
const OLDER = 20
const QUESTION_TIMEOUT = 30_000
const ANSWER_TIMEOUT = 120_000
const POLL_PERIOD = 3_000

async function askHistory(query: { since?: number; before?: number; limit?: number }) {
  const history = await pathCall('GET /ai-chat/history', { query })
  return { messages: recordsOf(history?.messages).map(fromService), hasMore: history?.has_more === true }
}

function failureText(error: unknown): string {
  const status = failureStatus(error) ?? 0
  if (status === 422) {
    const texts = failureBody(error)?.errors?.message
    return Array.isArray(texts) ? texts.join('. ') : (texts ?? 'Invalid request.')
  }
  if (status === 401 || status === 403) return 'AI helper is not available. Please check with support.'
  if (status >= 500) return 'The AI service is currently unavailable. Please try again later.'
  return 'Sorry, something went wrong. Please try again.'
}

/**
 * The user's conversation with the assistant. A question is accepted at once and answered later. The answer comes by
 * the channel, by the poll or by the history, whichever is first.
 */
export const useUserAiChatStore = defineStore('userAiChatStore', () => {
  const auth = useAuthStore()
  let owner = String(auth.user.id)

  const messages = ref(inOrder(storedMessages(owner)))
  /** Whether a question is on its way. */
  const loading = ref(false)
  /** Whether an answer is awaited. */
  const processing = ref(false)
  /** Whether older messages are on their way. */
  const loadingHistory = ref(false)
  /** Whether the newest messages are on their way. */
  const loadingLatest = ref(false)
  /** Whether the newest messages could not be loaded. */
  const latestFailed = ref(false)
  /** Whether the service has older messages than those held. */
  const hasMore = ref(false)

  const hasMessages = computed(() => messages.value.length > 0)
  const isProcessing = computed(() => processing.value || loading.value)
  const isLoadingHistory = computed(() => loadingHistory.value)

  let limit: ReturnType<typeof setTimeout> | undefined
  let poll: ReturnType<typeof setInterval> | undefined
  let joined: { client: RealtimeClient; channel: RealtimeChannel } | null = null
  /** The id of the question on its way. */
  let asked = ''
  let isClosed = false
  const newestLatest = newestOnly()
  /** How often the conversation has been cleared. */
  let clearings = 0

  /** Like `sessionGuard`. The guard also fails once "Clear" was pressed: a late answer would bring the messages back. */
  function conversationGuard(): () => boolean {
    const own = clearings
    const sameSession = sessionGuard()
    return () => own === clearings && sameSession()
  }

  function hold(list: AiChatMessage[]): void {
    messages.value = list
    storeMessages(owner, list)
  }

  function write(message: Pick<AiChatMessage, 'role' | 'content' | 'error'>): string {
    const id = uid()
    const after = newestNumber(messages.value)
    hold(inOrder([...messages.value, { id, timestamp: Date.now(), after, ...message }]))
    return id
  }

  function stopPolling(): void {
    clearInterval(poll)
    poll = undefined
  }

  function clearProcessingTimeout(): void {
    clearTimeout(limit)
    limit = undefined
  }

  function startProcessingTimeout(): void {
    clearProcessingTimeout()
    limit = setTimeout(stopWaiting, ANSWER_TIMEOUT)
  }

  function stopWaiting(): void {
    processing.value = false
    clearProcessingTimeout()
    stopPolling()
  }

  function keepWaiting(): void {
    processing.value = true
    startProcessingTimeout()
    startPolling()
  }

  function takeIn(arrived: AiChatMessage[]): void {
    const { messages: list, added } = merge(messages.value, arrived)
    if (!added.length) return
    hold(list)
    const hasAnswer = added.some(({ role, processed }) => role === 'assistant' && processed === true)
    if (hasAnswer && !awaitsAnswer(list)) stopWaiting()
  }

  const pollForNewMessages = oneAtATime(async () => {
    if (!processing.value) return stopPolling()
    const sameConversation = conversationGuard()
    try {
      const { messages: arrived } = await askHistory({ since: newestNumber(messages.value) })
      if (sameConversation()) takeIn(arrived)
    } catch {
      // The next poll makes up for this one.
    }
  })

  function startPolling(): void {
    stopPolling()
    poll = setInterval(() => void pollForNewMessages(), POLL_PERIOD)
  }

  function unsubscribeFromChannel(): void {
    joined?.channel.leave()
    joined = null
  }

  /** Joins the user's channel, unless it is joined already on the present connection. */
  function subscribeToChannel(): void {
    const client = getRealtimeClient()
    if (!client || !auth.user.id || joined?.client === client) return
    unsubscribeFromChannel()
    const sameSession = sessionGuard()
    const channel = client
      .private(`user.ai-chat.${auth.user.id}`)
      .listen('.UserAiChatMessageCreated', ({ message }: { message?: AiServiceMessage }) => {
        if (message?.id && sameSession()) takeIn([fromService(message)])
      })
    joined = { client, channel }
  }

  /** Waits for the answer, unless it has come before the service confirmed the question. */
  function awaitAnswer(): void {
    processing.value = awaitsAnswer(messages.value)
    if (processing.value && !isClosed) keepWaiting()
  }

  /**
   * Looks in the history for a question whose confirmation got lost. Tells whether the service took the question, which
   * then gets its number.
   */
  async function isTaken(id: string): Promise<boolean> {
    const question = messages.value.find((message) => message.id === id)
    if (!question) return false
    const asker = owner
    try {
      const { messages: arrived } = await askHistory({ since: question.after ?? 0 })
      const stored = arrived.findLast(({ role }) => role === 'user')
      if (asker !== owner || stored?.content !== question.content) return false
      takeIn(arrived)
      hold(numbered(messages.value, id, stored))
      return true
    } catch (error) {
      logFailure(error, '[UserAiChat] Error looking for the question:')
      return false
    }
  }

  async function sendMessage(text: string): Promise<void> {
    const sameSession = sessionGuard()
    const asker = owner
    const content = text.trim()
    isClosed = false
    const id = write({ role: 'user', content })
    asked = id
    processing.value = true
    loading.value = true
    subscribeToChannel()
    try {
      const answer = await pathCall('POST /ai-chat/ask', { body: { message: content }, timeout: QUESTION_TIMEOUT })
      const stored = answer?.message
      if (!sameSession()) return
      if (stored?.id) hold(numbered(messages.value, id, stored))
      awaitAnswer()
    } catch (error) {
      logFailure(error, '[UserAiChat] Error sending message:')
      // A refused session has ended by now, and the reason belongs in the conversation.
      if (asker !== owner || (!sameSession() && failureStatus(error) !== 401)) return
      // The assistant changes bots. People ask again after a failure, and a question that was taken all the same would
      // be carried out twice.
      const isUnsure = hasUnknownOutcome(error)
      if (isUnsure && (await isTaken(id))) return awaitAnswer()
      if (asker !== owner) return
      stopWaiting()
      if (!isUnsure) unsubscribeFromChannel()
      const isSilent = isUnsure && failureStatus(error) !== 500
      write({ role: 'assistant', content: isSilent ? UNKNOWN_OUTCOME : failureText(error), error: true })
    } finally {
      if (asked === id) {
        asked = ''
        loading.value = false
      }
    }
  }

  /** Shows the conversation of another person. */
  function changeOwner(userId: string): void {
    cleanup()
    owner = userId
    messages.value = userId ? inOrder(storedMessages(userId)) : []
    asked = ''
    hasMore.value = false
    loadingLatest.value = false
    latestFailed.value = false
    processing.value = false
    loading.value = false
  }

  function holdLatest(latest: Awaited<ReturnType<typeof askHistory>>, before: Set<string>): void {
    hasMore.value = latest.hasMore
    const meanwhile = messages.value.filter(({ id }) => !before.has(id) || id === asked)
    // Failed questions from among older messages, which aren't shown yet, are dropped.
    const oldest = latest.hasMore ? (oldestNumber(latest.messages) ?? 0) : 0
    const unasked = onlyHere(messages.value, latest.messages).filter(({ after = 0 }) => after >= oldest)
    if (latest.messages.length) hold(merge([...unasked, ...meanwhile], latest.messages).messages)
  }

  async function fetchHistory(): Promise<void> {
    if (owner !== String(auth.user.id)) changeOwner(String(auth.user.id))
    isClosed = false
    const isNewest = newestLatest()
    const sameConversation = conversationGuard()
    const before = new Set(messages.value.map(({ id }) => id))
    loadingLatest.value = true
    const latest = await askHistory({ limit: LATEST }).catch((error: unknown) => {
      logFailure(error, '[UserAiChat] Error loading messages:')
      return null
    })
    if (!isNewest()) return
    loadingLatest.value = false
    if (isClosed) return
    if (sameConversation()) {
      latestFailed.value = latest === null
      if (latest) holdLatest(latest, before)
    }
    subscribeToChannel()
    if (loading.value) return
    // An answer may be awaited since an earlier visit. Without the history, the poll still brings it.
    if (awaitsAnswer(messages.value)) keepWaiting()
    else stopWaiting()
  }

  async function loadMoreHistory(): Promise<void> {
    const before = oldestNumber(messages.value)
    if (loadingHistory.value || !hasMore.value || before === undefined) return
    const sameConversation = conversationGuard()
    loadingHistory.value = true
    try {
      const history = await askHistory({ limit: OLDER, before })
      if (!sameConversation()) return
      hasMore.value = history.hasMore
      hold(merge(messages.value, history.messages).messages)
    } catch (error) {
      logFailure(error, '[UserAiChat] Error loading older messages:')
    } finally {
      loadingHistory.value = false
    }
  }

  async function clearMessages(): Promise<void> {
    clearings += 1
    messages.value = []
    hasMore.value = false
    loadingLatest.value = false
    latestFailed.value = false
    stopWaiting()
    forgetMessages(owner)
    try {
      await pathCall('DELETE /ai-chat/messages')
    } catch (error) {
      logFailure(error, '[UserAiChat] Error deleting messages:')
      notify('negative', 'The conversation could not be deleted: it may be back when you return.')
    }
  }

  function cleanup(): void {
    isClosed = true
    clearProcessingTimeout()
    stopPolling()
    unsubscribeFromChannel()
  }

  holdsUserData(() => changeOwner(''), { outlivesSignOut: true })

  return {
    messages,
    loading,
    processing,
    loadingHistory,
    loadingLatest,
    latestFailed,
    hasMore,
    hasMessages,
    isProcessing,
    isLoadingHistory,
    sendMessage,
    fetchHistory,
    loadMoreHistory,
    clearMessages,
    cleanup,
    subscribeToChannel,
    unsubscribeFromChannel,
    startProcessingTimeout,
    clearProcessingTimeout,
    startPolling,
    stopPolling,
    pollForNewMessages,
  }
})
