import { until, useNow, useTimeoutFn } from '@vueuse/core'
import { computed, reactive, ref, toRaw, watch } from 'vue'
import { isRealtimeConnected } from '@/app/realtime'
import { useChannel } from '@/app/useChannel'
import { always } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { AdminSupportConversation, SupportMessage } from '@/types/support'
import { closeConversation, fetchConversation, fetchConversations } from './api'
import {
  addToThread,
  aheadOf,
  bringUpToDate,
  fromChannel,
  isMissedBy,
  toThread,
  type Arrival,
  type DeskMessage,
} from './deskMessages'

export type ShownConversation = Omit<AdminSupportConversation, 'messages'> & { messages: DeskMessage[] }

const TYPING_PERIOD = 30_000
/**
 * How long after joining channels the list is read again, for what was written before they were joined. In
 * milliseconds.
 */
const CATCH_UP = 1_000

const channelOf = (id: number) => `support.conversation.${id}`

/**
 * All conversations, and the one that is shown. The shown conversation differs from the selected one while that loads.
 */
export function useDesk() {
  const selectedId = ref<number | null>(null)
  /** Messages that came since the desk was opened, by id: answers on their way may lack them. */
  const arrivals = new Map<number, Arrival>()
  const arrivalsOf = (id: number) => [...arrivals.values()].filter(({ message }) => message.conversation_id === id)

  const list = useLoad(
    async () => {
      const answer = await fetchConversations()
      const byId = new Map(answer.map((conversation) => [conversation.id, conversation]))
      // The answer may be older than messages that came meanwhile.
      for (const arrival of arrivals.values()) {
        const conversation = byId.get(arrival.message.conversation_id)
        if (conversation && isMissedBy(conversation, arrival)) bringUpToDate(conversation, arrival)
      }
      return reactive(answer)
    },
    { initial: [], immediate: false, report: 'notice', failureText: always('Failed to load conversations') },
  )

  const chat = useLoad<ShownConversation | null>(
    async () => {
      const answer = selectedId.value === null ? undefined : await fetchConversation(selectedId.value)
      if (!answer) return null
      const own = arrivalsOf(answer.id)
      for (const arrival of own) if (isMissedBy(answer, arrival)) bringUpToDate(answer, arrival)
      return reactive({ ...answer, messages: toThread(recordsOf(answer.messages), own) })
    },
    { initial: null, immediate: false, report: 'notice', failureText: always('Failed to load conversation') },
  )

  const conversations = list.data
  const shown = chat.data

  /** Finds what is held of a conversation: its entry in the list and, if it is shown, the shown conversation. */
  function held(id: number): AdminSupportConversation[] {
    const records = conversations.value.filter((one) => one.id === id)
    if (shown.value?.id === id) records.push(shown.value)
    return records
  }

  async function loadChat(how?: { silent: boolean }): Promise<boolean> {
    const isShown = await chat.load(how)
    const entry = isShown && conversations.value.find(({ id }) => id === shown.value?.id)
    if (entry) Object.assign(entry, shown.value, { messages: undefined })
    return isShown
  }

  function select(id: number): Promise<boolean> {
    selectedId.value = id
    return loadChat()
  }

  function leave(): void {
    selectedId.value = null
    void chat.load({ silent: true })
  }

  /** When a user was last typing, in milliseconds, by the id of the conversation. */
  const typing = reactive(new Map<number, number>())
  const now = useNow({ interval: 1000 })
  const isTyping = computed(
    () => selectedId.value !== null && now.value.getTime() - (typing.get(selectedId.value) ?? 0) < TYPING_PERIOD,
  )

  function load(): Promise<boolean> {
    typing.clear()
    return list.load()
  }

  function take(arrival: Arrival): void {
    const { id, conversation_id } = arrival.message
    typing.delete(conversation_id)
    if (!arrivals.has(id) || arrival.isOwn) arrivals.set(id, arrival)
    for (const conversation of held(conversation_id))
      if (aheadOf(conversation, arrival) >= 0) bringUpToDate(conversation, arrival)
    if (shown.value?.id === conversation_id) addToThread(shown.value.messages, arrival)
  }

  /**
   * Reads the shown conversation again. While another one is selected nothing is read: the load would bring that one,
   * which is loading already or waits for another try.
   */
  const rereadShown = async () => shown.value?.id !== selectedId.value || loadChat({ silent: true })
  const rereadList = () => list.load({ silent: true })
  const reread = async () => (await Promise.all([rereadList(), rereadShown()])).every(Boolean)
  /** Once staff act as a user, the list is empty until the screen has gone: that user may not read it. */
  function readMissed(): void {
    if (conversations.value.length) void rereadList()
  }
  const { start: catchUp } = useTimeoutFn(readMissed, CATCH_UP, { immediate: false })

  useChannel(
    () => {
      const ids = toRaw(conversations.value).map(({ id }) => id)
      return (selectedId.value === null ? ids : [selectedId.value, ...ids]).map(channelOf)
    },
    {
      '.SupportMessageCreated': ({ message }: { message?: SupportMessage }) => {
        if (message) take(fromChannel(message))
      },
      '.SupportUserTyping': ({ conversation_id }: { conversation_id?: number }) => {
        if (conversation_id) typing.set(conversation_id, Date.now())
      },
    },
    {
      async joined(name) {
        catchUp()
        // A conversation on its way may have been read before a message that came just before its channel was joined.
        await until(chat.loading).toBe(false)
        if (shown.value && name === channelOf(shown.value.id)) void rereadShown()
      },
    },
  )
  /**
   * Messages may have been missed while the connection was lost. They are read at once: with many channels it takes a
   * while until the last one is joined again.
   */
  watch(isRealtimeConnected, (isConnected) => {
    if (isConnected) readMissed()
  })

  const { run: close, busy: closing } = useAction(({ id }: ShownConversation) => closeConversation(id), {
    done: 'Conversation closed.',
    failed: always('Failed to close conversation'),
    shows: reread,
    then(_, { id }) {
      for (const conversation of held(id)) conversation.status = 'closed'
    },
  })

  /** Gives a user other names wherever that user is named. */
  function rename(userId: number, names: { name: string; email: string }): void {
    for (const { user } of [...conversations.value, shown.value ?? {}])
      if (user?.id === userId) Object.assign(user, names)
  }

  return {
    conversations,
    selectedId,
    shown,
    isTyping,
    loading: computed(() => list.loading.value || chat.loading.value),
    listFailed: list.failed,
    chatFailed: chat.failed,
    load,
    select,
    leave,
    take,
    reread,
    close,
    closing,
    rename,
  }
}

export type Desk = ReturnType<typeof useDesk>
