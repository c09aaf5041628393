import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { pathCall } from '@/app/pathCall'
import { getRealtimeClient, type RealtimeChannel } from '@/app/realtime'
import { logFailure } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import type { SupportConversation, SupportMessage } from '@/types/support'
import { useAuthStore } from './authStore'
import { busyFlag } from './busyFlag'
import { holdsUserData } from './userData'

const POLL_PERIOD = 10_000
const TYPING_PERIOD = 30_000

interface Draft {
  message?: string
  attachments?: File[]
}

/** Finds the id of the newest message: ids rise with time. */
const newestOf = (messages: SupportMessage[]) => Math.max(0, ...messages.map(({ id }) => id))

const channelOf = (id: number) => `support.conversation.${id}`

function formOf({ subject, message, attachments = [] }: Draft & { subject?: string }): FormData {
  const form = new FormData()
  if (subject) form.append('subject', subject)
  if (message) form.append('message', message)
  for (const file of attachments) form.append('attachments[]', file)
  return form
}

export const useSupportStore = defineStore('supportStore', () => {
  const conversations = ref<SupportConversation[]>([])
  const activeConversationId = ref<number | null>(null)
  /** The messages of the active conversation, oldest first. */
  const messages = ref<SupportMessage[]>([])
  /** Whether the service has sent the messages. Until then an empty list doesn't mean that there are none. */
  const messagesLoaded = ref(false)
  /** The number of conversations that wait for support, in spite of the name. */
  const unreadCount = ref(0)
  const loading = ref(false)
  const panelOpen = ref(false)
  const error = ref<string | null>(null)
  /**
   * When somebody last typed in a conversation, in milliseconds, by the conversation's id. 0 means that nobody does.
   */
  const typingConversationIds = ref<Record<number, number>>({})
  const pollingIntervalId = ref<number | null>(null)

  const auth = useAuthStore()
  const channels = new Map<number, RealtimeChannel>()

  /** How many messages have been taken in, and the number of the last one of each conversation. */
  let taken = 0
  const lastTaken = new Map<number, number>()

  const whileLoading = busyFlag(loading)
  const newestList = newestOnly()
  /** Begun by opening, creating and closing a conversation: the last of them decides which conversation is active. */
  const newestChoice = newestOnly()

  const activeConversation = computed(() => conversations.value.find(({ id }) => id === activeConversationId.value))
  const openConversations = computed(() => conversations.value.filter(({ status }) => status !== 'closed'))
  const isTyping = (id: number) => Date.now() - (typingConversationIds.value[id] ?? 0) < TYPING_PERIOD

  function updateUnreadCount(): void {
    unreadCount.value = conversations.value.filter(({ status }) => status === 'waiting_on_admin').length
  }

  function holdConversations(list: SupportConversation[]): void {
    conversations.value = list
    updateUnreadCount()
  }

  function activate(id: number | null, held?: SupportMessage[]): void {
    activeConversationId.value = id
    messages.value = held ?? []
    messagesLoaded.value = held !== undefined
  }

  function closeConversation(): void {
    newestChoice()
    activate(null)
  }

  /**
   * Adds new messages to the active conversation. They come by answer, poll and channel, in any order, and maybe after
   * their conversation was left. Tells whether the conversation's newest message is among them: if not, what came with
   * them is out of date.
   */
  function addMessages(conversationId: number, arrived: SupportMessage[]): boolean {
    if (activeConversationId.value !== conversationId) return true
    const held = new Set(messages.value.map(({ id }) => id))
    messages.value.push(...arrived.filter(({ id }) => !held.has(id)))
    messages.value.sort((one, other) => one.id - other.id)
    return newestOf(arrived) === newestOf(messages.value)
  }

  /** Loads the conversations. Tells whether the service has answered. */
  async function fetchConversations(): Promise<boolean> {
    const isNewest = newestList()
    const before = taken
    /** A conversation that has gone on meanwhile is newer here than in the answer. */
    const newer = (listed: SupportConversation) => {
      const hasGoneOn = (lastTaken.get(listed.id) ?? 0) > before
      return (hasGoneOn && conversations.value.find(({ id }) => id === listed.id)) || listed
    }
    return whileLoading(async () => {
      try {
        const list = recordsOf((await pathCall('GET /support/conversations'))?.data)
        if (isNewest()) holdConversations(list.map(newer))
        return true
      } catch (failure) {
        logFailure(failure, 'Error fetching support conversations:')
        if (isNewest()) error.value = 'Failed to load conversations'
        return false
      }
    })
  }

  const askConversation = async (id: number) => (await pathCall('GET /support/conversations/:id', { at: { id } })).data

  /**
   * Opens a conversation. A listed one shows at once, with the messages last seen there, which the answer brings up to
   * date.
   */
  async function fetchMessages(id: number): Promise<void> {
    const isNewest = newestChoice()
    const listed = conversations.value.find((held) => held.id === id)
    if (listed && activeConversationId.value !== id) activate(id, listed.messages && recordsOf(listed.messages))
    const before = new Set(messages.value.map((message) => message.id))
    await whileLoading(async () => {
      try {
        const conversation = await askConversation(id)
        if (!isNewest()) return
        const answered = recordsOf(conversation.messages)
        const isNewer = (one: SupportMessage) => !before.has(one.id) && one.id > newestOf(answered)
        const meanwhile = activeConversationId.value === id ? messages.value.filter(isNewer) : []
        activate(id, answered)
        const isHeld = conversations.value.some((held) => held.id === id)
        if (isHeld) holdConversations(conversations.value.map((held) => (held.id === id ? conversation : held)))
        else holdConversations([...conversations.value, conversation])
        for (const message of meanwhile) takeIn(id, message)
      } catch (failure) {
        logFailure(failure, 'Error fetching messages:')
        if (isNewest()) error.value = 'Failed to load messages'
      }
    })
  }

  /** Runs a change and passes its failure on, so that the screen can tell the user. */
  function change<Result>(send: () => Promise<{ data: Result }>, label: string): Promise<Result> {
    return whileLoading(async () => {
      try {
        return (await send()).data
      } catch (failure) {
        logFailure(failure, label)
        throw failure
      }
    })
  }

  async function createConversation(draft: Draft & { subject?: string }): Promise<SupportConversation> {
    const sameSession = sessionGuard()
    const isNewest = newestChoice()
    const created = await change(
      () => pathCall('POST /support/conversations', { body: formOf(draft) }),
      'Error creating conversation:',
    )
    if (sameSession()) {
      // A list that is still on its way may lack the new conversation, so its answer is dropped.
      newestList()
      holdConversations([created, ...conversations.value.filter(({ id }) => id !== created.id)])
      if (isNewest()) activate(created.id, created.message ? [created.message] : [])
    }
    return created
  }

  async function post(id: number, send: () => Promise<{ data: SupportMessage }>, label: string) {
    const sameSession = sessionGuard()
    const message = await change(send, label)
    if (sameSession()) takeIn(id, message)
    return message
  }

  const sendMessage = (id: number, draft: Draft) =>
    post(
      id,
      () => pathCall('POST /support/conversations/:id/messages', { at: { id }, body: formOf(draft) }),
      'Error sending message:',
    )

  const buttonCallback = (id: number, payload: { message_id: number; callback: string }) =>
    post(
      id,
      () => pathCall('POST /support/conversations/:id/button-callback', { at: { id }, body: payload }),
      'Error sending button callback:',
    )

  async function deleteConversation(id: number): Promise<void> {
    const sameSession = sessionGuard()
    try {
      await pathCall('DELETE /support/conversations/:id', { at: { id } })
    } catch (failure) {
      logFailure(failure, 'Error deleting conversation:')
      throw failure
    }
    if (!sameSession()) return
    newestList()
    holdConversations(conversations.value.filter((held) => held.id !== id))
    if (activeConversationId.value === id) closeConversation()
  }

  function takeIn(conversationId: number, message: SupportMessage): void {
    typingConversationIds.value[conversationId] = 0
    taken += 1
    lastTaken.set(conversationId, taken)
    const isNewest = addMessages(conversationId, [message])
    const conversation = conversations.value.find((held) => held.id === conversationId)
    // The answer to a message may come after a reply to it.
    if (!conversation || !isNewest) return
    // The side that wrote last waits for the other.
    if (conversation.status !== 'closed') {
      conversation.status = String(message.user_id) === String(auth.user.id) ? 'waiting_on_admin' : 'waiting_on_user'
      updateUnreadCount()
    }
    conversation.updated_at = message.created_at
    conversation.last_message_at = message.created_at
    conversation.last_message = message.message
  }

  /** Listens for messages and typing in a conversation. Without a connection only the poll brings new messages. */
  function listenForMessages(id: number): void {
    const sameSession = sessionGuard()
    channels.get(id)?.leave()
    const channel = getRealtimeClient()
      ?.private(channelOf(id))
      .listen('.SupportMessageCreated', ({ message }: { message: SupportMessage }) => {
        if (sameSession()) takeIn(id, message)
      })
      .listen('.SupportUserTyping', ({ conversation_id }: { conversation_id: number }) => {
        if (sameSession()) typingConversationIds.value[conversation_id] = Date.now()
      })
    if (channel) channels.set(id, channel)
  }

  function stopListeningForMessages(id: number): void {
    channels.get(id)?.leave()
    channels.delete(id)
    typingConversationIds.value[id] = 0
  }

  async function poll(id: number): Promise<void> {
    const sameSession = sessionGuard()
    try {
      const { messages: arrived = [], ...present } = await askConversation(id)
      if (!sameSession()) return
      const isNewest = addMessages(id, arrived)
      if (activeConversationId.value === id) messagesLoaded.value = true
      if (isNewest)
        holdConversations(conversations.value.map((held) => (held.id === id ? { ...held, ...present } : held)))
    } catch {
      // The next poll makes up for this one.
    }
  }

  function startPolling(id: number): void {
    stopPolling()
    pollingIntervalId.value = window.setInterval(() => void poll(id), POLL_PERIOD)
  }

  function stopPolling(): void {
    if (pollingIntervalId.value !== null) window.clearInterval(pollingIntervalId.value)
    pollingIntervalId.value = null
  }

  function openPanel(): void {
    panelOpen.value = true
    void fetchConversations()
  }

  function closePanel(): void {
    panelOpen.value = false
    closeConversation()
  }

  const togglePanel = () => (panelOpen.value ? closePanel() : openPanel())

  function resetStore(): void {
    stopPolling()
    closeConversation()
    holdConversations([])
    loading.value = false
    panelOpen.value = false
    error.value = null
    typingConversationIds.value = {}
  }

  holdsUserData(resetStore, { outlivesSignOut: true })

  return {
    conversations,
    activeConversationId,
    messages,
    messagesLoaded,
    unreadCount,
    loading,
    panelOpen,
    error,
    typingConversationIds,
    pollingIntervalId,
    activeConversation,
    openConversations,
    isTyping,
    closeConversation,
    fetchConversations,
    fetchMessages,
    createConversation,
    sendMessage,
    buttonCallback,
    deleteConversation,
    listenForMessages,
    stopListeningForMessages,
    startPolling,
    stopPolling,
    togglePanel,
    openPanel,
    closePanel,
    updateUnreadCount,
    resetStore,
  }
})
