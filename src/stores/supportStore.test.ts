import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { getRealtimeClient, type RealtimeChannel } from '@/app/realtime'
import { endSession } from '@/shared/loads/sessionGuard'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService } from '@/testing/fakeService'
import type { ConversationStatus, SupportConversation, SupportMessage } from '@/types/support'
import { useAuthStore } from './authStore'
import { useSupportStore } from './supportStore'
import { forgetUserData } from './userData'

vi.mock('@/app/realtime', () => ({ getRealtimeClient: vi.fn(() => null) }))

const message = (id: number, conversation_id = 1): SupportMessage => ({
  id,
  conversation_id,
  user_id: 7,
  message: `Text ${id}`,
  created_at: `2025-01-03T10:00:0${id}Z`,
})

const talk = (id: number, ids: number[] = [], status: ConversationStatus = 'open'): SupportConversation => ({
  id,
  subject: `Talk ${id}`,
  status,
  messages: ids.map((held) => message(held, id)),
})

/**
 * Replaces the real-time connection. Returns the names of the joined channels, and a function that sends an event as
 * the server would.
 */
function fakeChannel() {
  const handlers: Record<string, (payload: never) => void> = {}
  const joined: string[] = []
  const join = (name: string) => {
    joined.push(name)
    const channel: RealtimeChannel = {
      listen(event, handler) {
        handlers[event] = handler
        return channel
      },
      stopListening: () => channel,
      onJoined: () => channel,
      leave: () => joined.splice(joined.indexOf(name), 1),
    }
    return channel
  }
  vi.mocked(getRealtimeClient).mockReturnValue({ private: join, channel: join, disconnect: () => undefined })
  return { joined, send: (event: string, payload: object) => handlers[event]?.(payload as never) }
}

const held = () => useSupportStore().messages.map(({ id }) => id)

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useAuthStore().user.id = 7
  vi.mocked(getRealtimeClient).mockReturnValue(null)
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

afterEach(() => {
  vi.useRealTimers()
})

describe('conversations', () => {
  it('counts those that wait for support, as they come and go', async () => {
    const store = useSupportStore()
    fakeService(({ verb }) =>
      verb === 'get' ? { data: [talk(1), talk(2, [], 'waiting_on_admin'), talk(3, [], 'closed')] } : {},
    )
    await store.fetchConversations()
    expect(store.unreadCount).toBe(1)
    expect(store.openConversations.map(({ id }) => id)).toEqual([1, 2])
    await store.deleteConversation(2)
    expect(store.unreadCount).toBe(0)
  })

  it('shows the one that was opened last, whichever answers first', async () => {
    const store = useSupportStore()
    const slow = deferred<unknown>()
    fakeService(({ path }) => (path.endsWith('/1') ? slow.promise : { data: talk(2, [5]) }))
    const first = store.fetchMessages(1)
    await store.fetchMessages(2)
    slow.resolve({ data: talk(1, [1]) })
    await first
    expect(store.activeConversation?.id).toBe(2)
    expect(held()).toEqual([5])
  })

  it('opens a listed one at once, and keeps what arrives while it loads', async () => {
    const store = useSupportStore()
    store.conversations = [talk(1), { ...talk(2), messages: undefined }]
    fakeService(() => ({ data: talk(1, [1]) }))
    await store.fetchMessages(1)
    const other = store.fetchMessages(2)
    expect(store).toMatchObject({ activeConversationId: 2, messages: [], messagesLoaded: false })
    await other

    const { send } = fakeChannel()
    store.listenForMessages(1)
    const late = deferred<unknown>()
    fakeService(() => late.promise)
    const again = store.fetchMessages(1)
    expect(held()).toEqual([1])
    send('.SupportMessageCreated', { message: { ...message(2), user_id: 0 } })
    expect(store.activeConversation?.status).toBe('waiting_on_user')
    late.resolve({ data: talk(1, [1]) })
    await again
    expect(held()).toEqual([1, 2])
    expect(store.activeConversation).toMatchObject({ status: 'waiting_on_user', last_message: 'Text 2' })
  })

  it('stay as they are by now when an older list comes late', async () => {
    const store = useSupportStore()
    store.conversations = [talk(1, [], 'waiting_on_admin'), talk(2)]
    const { send } = fakeChannel()
    store.listenForMessages(1)
    const late = deferred<unknown>()
    fakeService(() => late.promise)
    const listing = store.fetchConversations()
    send('.SupportMessageCreated', { message: { ...message(5), user_id: 0 } })
    late.resolve({ data: [talk(1, [], 'waiting_on_admin'), talk(2, [], 'closed')] })
    await listing
    expect(store.conversations.map(({ status }) => status)).toEqual(['waiting_on_user', 'closed'])
  })

  it('creates one with the parts that are given', async () => {
    const store = useSupportStore()
    store.conversations = [talk(1)]
    const created = { ...talk(2, [], 'waiting_on_admin'), message: message(8, 2) }
    const sent = fakeService(({ path }) => ({ data: path.endsWith('/messages') ? message(9, 2) : created }))
    await store.createConversation({ subject: 'Help', message: 'Please' })
    const file = new File(['x'], 'x.png')
    await store.sendMessage(2, { attachments: [file] })

    const parts = sent.map(({ body }) => [...(body as FormData).keys()])
    expect(parts).toEqual([['subject', 'message'], ['attachments[]']])
    expect(sent.map(({ path }) => path)).toEqual(['/v1/support/conversations', '/v1/support/conversations/2/messages'])
    expect(store.conversations.map(({ id }) => id)).toEqual([2, 1])
    expect(store).toMatchObject({ activeConversationId: 2, unreadCount: 1 })
  })

  it('keeps the list when a request fails, and passes on what the user did', async () => {
    const store = useSupportStore()
    store.conversations = [talk(1)]
    fakeService(() => new Refusal(500))
    await store.fetchConversations()
    expect(store.error).toBe('Failed to load conversations')
    await store.fetchMessages(1)
    expect(store.error).toBe('Failed to load messages')
    await expect(store.createConversation({ subject: 'Help' })).rejects.toThrow('500')
    await expect(store.sendMessage(1, { message: 'Hi' })).rejects.toThrow('500')
    await expect(store.buttonCallback(1, { message_id: 1, callback: 'yes' })).rejects.toThrow('500')
    await expect(store.deleteConversation(1)).rejects.toThrow('500')
    expect(store).toMatchObject({ conversations: [talk(1)], loading: false })
  })
})

describe('messages', () => {
  async function open(id: number, ids: number[]) {
    const store = useSupportStore()
    fakeService(() => ({ data: talk(id, ids) }))
    await store.fetchMessages(id)
    return store
  }

  it('come by the poll, the new ones only and in order', async () => {
    const store = await open(1, [1, 2, 3])
    const sent = fakeService(() => ({ data: talk(1, [1, 2, 3, 4, 5]) }))
    store.startPolling(1)
    store.startPolling(1)
    await vi.advanceTimersByTimeAsync(10_000)
    expect(sent).toHaveLength(1)
    expect(held()).toEqual([1, 2, 3, 4, 5])
    store.stopPolling()
    await vi.advanceTimersByTimeAsync(30_000)
    expect(sent).toHaveLength(1)
  })

  it('are held once when channel, poll and answer all bring them', async () => {
    const store = await open(1, [1])
    const { joined, send } = fakeChannel()
    store.listenForMessages(1)
    expect(joined).toEqual(['support.conversation.1'])

    const polled = deferred<unknown>()
    const answered = deferred<unknown>()
    fakeService(({ verb }) => (verb === 'get' ? polled.promise : answered.promise))
    store.startPolling(1)
    await vi.advanceTimersByTimeAsync(10_000)
    const sending = store.sendMessage(1, { message: 'Text 2' })
    send('.SupportMessageCreated', { message: message(2) })
    expect(store.activeConversation).toMatchObject({ last_message: 'Text 2', last_message_at: message(2).created_at })
    send('.SupportMessageCreated', { message: { ...message(3), user_id: 0 } })
    polled.resolve({ data: talk(1, [1, 2]) })
    answered.resolve({ data: message(2) })
    await sending
    await vi.advanceTimersByTimeAsync(0)
    expect(held()).toEqual([1, 2, 3])
    expect(store.activeConversation).toMatchObject({ status: 'waiting_on_user', last_message: 'Text 3' })

    store.stopListeningForMessages(1)
    expect(joined).toEqual([])
  })

  it('stand in the order in which they were written, though a reply may overtake the answer to one', async () => {
    const store = await open(1, [1])
    const { send } = fakeChannel()
    store.listenForMessages(1)
    const answered = deferred<unknown>()
    fakeService(() => answered.promise)
    const sending = store.sendMessage(1, { message: 'Text 2' })
    send('.SupportMessageCreated', { message: { ...message(3), user_id: 0 } })
    answered.resolve({ data: message(2) })
    await sending
    expect(held()).toEqual([1, 2, 3])
  })

  it.each(['another conversation is open', 'the session has ended'])('are dropped when %s', async (reason) => {
    const store = await open(1, [1])
    const { send } = fakeChannel()
    store.listenForMessages(1)
    const late = deferred<void>()
    fakeService(async ({ path, verb }) => {
      if (path.endsWith('/2')) return { data: talk(2, [9]) }
      await late.promise
      return { data: verb === 'get' ? talk(1, [1, 2]) : message(3) }
    })
    store.startPolling(1)
    await vi.advanceTimersByTimeAsync(10_000)
    const sending = store.sendMessage(1, { message: 'Late' })
    if (reason === 'the session has ended') endSession()
    else await store.fetchMessages(2)
    const before = held()
    late.resolve()
    await sending
    await vi.advanceTimersByTimeAsync(0)
    send('.SupportMessageCreated', { message: message(4) })
    expect(held()).toEqual(before)
  })

  it('are announced by a typing mark for 30 seconds', () => {
    const store = useSupportStore()
    const { send } = fakeChannel()
    store.listenForMessages(1)
    expect(store.isTyping(1)).toBe(false)
    send('.SupportUserTyping', { conversation_id: 1 })
    vi.advanceTimersByTime(29_000)
    expect(store.isTyping(1)).toBe(true)
    vi.advanceTimersByTime(2_000)
    expect(store.isTyping(1)).toBe(false)
    send('.SupportUserTyping', { conversation_id: 1 })
    send('.SupportMessageCreated', { message: message(1) })
    expect(store.isTyping(1)).toBe(false)
  })
})

it('forgets everything and stops polling for another user', () => {
  const store = useSupportStore()
  store.conversations = [talk(1)]
  store.startPolling(1)
  forgetUserData('signed-out')
  expect(store.conversations).toHaveLength(1)
  forgetUserData('other-user')
  expect(store).toMatchObject({ conversations: [], pollingIntervalId: null })
  expect(vi.getTimerCount()).toBe(0)
})
