import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { getRealtimeClient, type RealtimeChannel } from '@/app/realtime'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME } from '@/shared/steps/useAction'
import { useAuthStore } from '@/stores/authStore'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService } from '@/testing/fakeService'
import { asRead } from './aiMessages'
import { useUserAiChatStore } from './userAiChatStore'

vi.mock('@/shared/steps/notify')
vi.mock('@/app/realtime', () => ({ getRealtimeClient: vi.fn(() => null) }))

const user = (id: number, content = `Question ${id}`) => ({ id, role: 'user', content, timestamp: '2026-03-10T06:00Z' })
const answer = (id: number, processed = true) => ({ ...user(id, `Answer ${id}`), role: 'assistant', processed })
const history = (...messages: object[]) => ({ messages, has_more: false })

/**
 * Replaces the real-time connection. Returns the names of the joined channels, and a function that sends a message as
 * the service would.
 */
function fakeChannel() {
  let hear: (payload: never) => void = () => undefined
  const joined: string[] = []
  const join = (name: string) => {
    joined.push(name)
    const channel: RealtimeChannel = {
      listen(_, handler) {
        hear = handler
        return channel
      },
      stopListening: () => channel,
      onJoined: () => channel,
      leave: () => joined.pop(),
    }
    return channel
  }
  vi.mocked(getRealtimeClient).mockReturnValue({ private: join, channel: join, disconnect: () => undefined })
  return { joined, send: (message: object) => hear({ message } as never) }
}

const ids = () => useUserAiChatStore().messages.map(({ id }) => (/^\d+$/.test(id) ? Number(id) : 'local'))
const signIn = (id: number) => (useAuthStore().user.id = id)

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setActivePinia(createPinia())
  signIn(7)
  vi.mocked(getRealtimeClient).mockReturnValue(null)
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => vi.useRealTimers())

describe('a question', () => {
  it('is held once, whichever way its number comes first, and waits for its complete answer', async () => {
    const { joined, send } = fakeChannel()
    const accepted = deferred<unknown>()
    const sent = fakeService(({ verb }) => (verb === 'post' ? accepted.promise : history()))
    const chat = useUserAiChatStore()
    const asking = chat.sendMessage('  Hi  ')
    expect(joined).toEqual(['user.ai-chat.7'])
    send(user(41, 'Hi'))
    expect(asRead(chat.messages)).toHaveLength(1)
    accepted.resolve({ message: user(41, 'Hi') })
    await asking
    expect(sent[0]?.body).toEqual({ message: 'Hi' })
    expect(ids()).toEqual([41])

    send(answer(42, false))
    expect(chat.isProcessing).toBe(true)
    await vi.advanceTimersByTimeAsync(3000)
    expect(sent.at(-1)?.params).toEqual({ since: 41 })
    send(answer(42))
    expect(ids()).toEqual([41, 42])
    expect(chat.isProcessing).toBe(false)
    expect(vi.getTimerCount()).toBe(0)
  })

  it('is answered by the poll, or given up after two minutes', async () => {
    const answers = [history(), history(answer(2)), history()]
    fakeService(({ verb }) => (verb === 'post' ? { message: user(1) } : (answers.shift() ?? history())))
    const chat = useUserAiChatStore()
    await chat.sendMessage('One')
    await vi.advanceTimersByTimeAsync(3000)
    expect(chat.processing).toBe(true)
    await vi.advanceTimersByTimeAsync(3000)
    expect(chat.processing).toBe(false)

    fakeService(({ verb }) => (verb === 'post' ? { message: user(3) } : history()))
    await chat.sendMessage('Two')
    await vi.advanceTimersByTimeAsync(119_000)
    expect(chat.processing).toBe(true)
    await vi.advanceTimersByTimeAsync(1000)
    expect(chat.processing).toBe(false)
  })

  it.each([
    [new Refusal(422, { errors: { message: ['Too long', 'Try again'] } }), 'Too long. Try again'],
    [new Refusal(422), 'Invalid request.'],
    [new Refusal(403), 'AI helper is not available. Please check with support.'],
    [new Refusal(500), 'The AI service is currently unavailable. Please try again later.'],
    [new Refusal(503), 'The AI service is currently unavailable. Please try again later.'],
    [new Refusal(404), 'Sorry, something went wrong. Please try again.'],
    [{ success: false }, 'Sorry, something went wrong. Please try again.'],
  ])('that fails says so: %#', async (reply, text) => {
    fakeService(({ verb }) => (verb === 'post' ? reply : history(user(1), answer(2))))
    const chat = useUserAiChatStore()
    await chat.fetchHistory()
    await chat.sendMessage('Why?')
    expect(ids()).toEqual(['local', 'local', 1, 2])
    expect(asRead(chat.messages).map(({ content }) => content)).toEqual(['Question 1', 'Answer 2', 'Why?', text])
    expect(chat).toMatchObject({ isProcessing: false })
    expect(asRead(chat.messages).at(-1)).toMatchObject({ error: true })
  })
})

it('waits for the answer to a question that follows one that failed', async () => {
  const replies = [new Refusal(503), { message: user(1, 'Again') }]
  fakeService(({ verb }) => (verb === 'post' ? replies.shift() : history(answer(2))))
  const chat = useUserAiChatStore()
  await chat.sendMessage('First')
  await chat.sendMessage('Again')
  expect(chat.isProcessing).toBe(true)
  await vi.advanceTimersByTimeAsync(3000)
  expect(chat.isProcessing).toBe(false)
  expect(
    asRead(chat.messages)
      .map(({ content }) => content)
      .slice(-2),
  ).toEqual(['Again', 'Answer 2'])
})

it.each([
  [
    'that failed stays, with the reason',
    [],
    ['Question 1', 'Answer 2', 'Why?', expect.stringContaining('unavailable')],
  ],
  [
    'that was taken all the same gives way to its copy',
    [user(3, 'Why?'), answer(4)],
    ['Question 1', 'Answer 2', 'Why?', 'Answer 4'],
  ],
  ['that failed long ago goes', [user(7), answer(8)], ['Question 7', 'Answer 8'], true],
])('after a reload, a question %s', async (_, later, expected, hasMore = false) => {
  let stored = history(user(1), answer(2))
  fakeService(({ verb }) => (verb === 'post' ? new Refusal(503) : stored))
  const before = useUserAiChatStore()
  await before.fetchHistory()
  await before.sendMessage('Why?')
  setActivePinia(createPinia())
  signIn(7)
  stored = { messages: hasMore ? later : [...stored.messages, ...later], has_more: hasMore }
  const chat = useUserAiChatStore()
  await chat.fetchHistory()
  const shown = asRead(chat.messages).map(({ content }) => content)
  expect(shown).toEqual(expected)
  expect(chat.isProcessing).toBe(false)
})

describe('a question whose own answer got lost', () => {
  const lost = new Refusal(504)

  it.each([lost, new Refusal(500)])('is waited for where the history has it: %o', async (reply) => {
    const answers = [history(answer(4), user(5, 'Raise it')), history(answer(6))]
    const sent = fakeService(({ verb, params }) => {
      if (verb === 'post') return reply
      if ('limit' in (params as object)) return history(user(1, 'Raise it'), answer(2))
      return answers.shift()
    })
    const chat = useUserAiChatStore()
    await chat.fetchHistory()
    await chat.sendMessage('Raise it')
    expect(sent.at(-1)?.params).toEqual({ since: 2 })
    expect(ids()).toEqual([1, 2, 4, 5])
    expect(chat.isProcessing).toBe(true)
    await vi.advanceTimersByTimeAsync(3000)
    expect(ids()).toEqual([1, 2, 4, 5, 6])
    expect(chat.isProcessing).toBe(false)
  })

  it.each([
    ['is not there', history()],
    ['ends with another one', history(user(3, 'Raise it'), answer(4), user(5, 'Other'))],
    ['fails too', new Refusal(502)],
  ])('may have been taken where the history %s', async (_, reply) => {
    const { joined } = fakeChannel()
    fakeService(({ verb }) => (verb === 'post' ? lost : reply))
    const chat = useUserAiChatStore()
    await chat.sendMessage('Raise it')
    expect(chat.messages.at(-1)).toMatchObject({ error: true, content: UNKNOWN_OUTCOME })
    expect(chat.isProcessing).toBe(false)
    expect(joined).toEqual(['user.ai-chat.7'])
  })
})

describe('the history', () => {
  it.each([
    [[user(1), answer(2), user(3)], true],
    [[user(1), answer(2)], false],
    [[user(1), answer(2, false)], true],
    [[user(1)], true],
    [[answer(2)], false],
  ])('tells whether an answer is awaited: %#', async (messages, awaited) => {
    fakeService(() => history(...messages))
    const chat = useUserAiChatStore()
    await chat.fetchHistory()
    expect(chat.processing).toBe(awaited)
    chat.cleanup()
    expect(vi.getTimerCount()).toBe(0)
  })

  it.each([
    ['the poll brings it', history(answer(2)), 3000],
    ['two minutes have passed', history(), 120_000],
  ])('that fails on coming back leaves a question waiting until %s', async (_, polled, wait) => {
    let reply: unknown = new Refusal(500)
    fakeService(({ verb }) => (verb === 'post' ? { message: user(1) } : reply))
    const chat = useUserAiChatStore()
    await chat.sendMessage('Why?')
    chat.cleanup()
    await chat.fetchHistory()
    expect(chat).toMatchObject({ isProcessing: true, latestFailed: true })
    reply = polled
    await vi.advanceTimersByTimeAsync(wait - 1)
    expect(chat.isProcessing).toBe(true)
    await vi.advanceTimersByTimeAsync(1)
    expect(chat.isProcessing).toBe(false)
    expect(vi.getTimerCount()).toBe(0)
  })

  it('that fails tells nothing about a later visit', async () => {
    const late = deferred<unknown>()
    const replies = [late.promise, history(user(1), answer(2))]
    fakeService(() => replies.shift())
    const chat = useUserAiChatStore()
    const earlier = chat.fetchHistory()
    chat.cleanup()
    await chat.fetchHistory()
    late.resolve(new Refusal(500))
    await earlier
    expect(chat).toMatchObject({ latestFailed: false, loadingLatest: false })
    expect(ids()).toEqual([1, 2])
  })

  it('that comes late keeps the question asked meanwhile, and its wait', async () => {
    const late = deferred<unknown>()
    const accepted = deferred<unknown>()
    fakeService(({ verb }) => (verb === 'post' ? accepted.promise : late.promise))
    const chat = useUserAiChatStore()
    const opening = chat.fetchHistory()
    const asking = chat.sendMessage('New')
    late.resolve(history(user(1), answer(2)))
    await opening
    expect(ids()).toEqual(['local', 1, 2])
    expect(chat.processing).toBe(true)
    accepted.resolve({ message: user(3, 'New') })
    await asking
    expect(ids()).toEqual([1, 2, 3])
    expect(chat.processing).toBe(true)
  })

  it.each(['fetchHistory', 'loadMoreHistory'] as const)(
    'that comes late (%s) brings no cleared messages back',
    async (load) => {
      const late = deferred<unknown>()
      let isLate = false
      fakeService(({ verb }) => {
        if (verb === 'delete') return {}
        return isLate ? late.promise : { messages: [user(9), answer(10)], has_more: true }
      })
      const chat = useUserAiChatStore()
      await chat.fetchHistory()
      isLate = true
      const loading = chat[load]()
      await chat.clearMessages()
      expect(chat.loadingLatest).toBe(false)
      late.resolve(history(user(3), answer(4)))
      await loading
      expect(ids()).toEqual([])
    },
  )

  it('goes back from the smallest number, and asks for nothing without one', async () => {
    const sent = fakeService(({ params }) => {
      if ((params as { before?: number }).before) return history(user(3), answer(4))
      return { messages: [answer(10), user(9)], has_more: true }
    })
    const chat = useUserAiChatStore()
    await chat.fetchHistory()
    await chat.loadMoreHistory()
    expect(sent.at(-1)?.params).toEqual({ limit: 20, before: 9 })
    expect(ids()).toEqual([3, 4, 9, 10])
    await chat.loadMoreHistory()
    expect(sent).toHaveLength(2)

    chat.messages = []
    chat.hasMore = true
    await chat.loadMoreHistory()
    expect(sent).toHaveLength(2)
  })
})

it('shows everybody the end of their own conversation at once', async () => {
  const stored = Array.from({ length: 60 }, (_, place) => ({ ...user(place + 1), id: String(place + 1) }))
  localStorage.setItem('user_ai_chat_messages_7', JSON.stringify(stored))
  localStorage.setItem('user_ai_chat_messages_8', '{"no": "list"}')
  fakeService(() => new Refusal(500))
  const chat = useUserAiChatStore()
  expect(chat.messages.length).toBe(50)
  expect(chat.messages[0]?.id).toBe('11')
  signIn(8)
  await chat.fetchHistory()
  expect(chat.messages).toEqual([])
  signIn(7)
  await chat.fetchHistory()
  await chat.clearMessages()
  expect(localStorage.getItem('user_ai_chat_messages_7')).toBeNull()
  expect(notify).toHaveBeenCalledWith('negative', expect.stringContaining('could not be deleted'))
})
