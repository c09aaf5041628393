import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { useChannel } from '@/app/useChannel'
import { forgetDrafts, keepDraftsOf } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME } from '@/shared/steps/useAction'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import type { AdminSupportConversation, SupportMessage } from '@/types/support'
import { newEntry } from './replyButtons'
import { useDesk } from './useDesk'
import { useReply } from './useReply'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/app/useChannel', () => ({ useChannel: vi.fn() }))
const isConnected = ref(true)
vi.mock('@/app/realtime', () => ({ isRealtimeConnected: () => isConnected.value }))

const at = (second: number) => new Date(Date.UTC(2026, 2, 10, 6, 0, second)).toISOString()
const message = (id: number, given: Partial<SupportMessage> = {}): SupportMessage => ({
  id,
  conversation_id: 1,
  user_id: 11,
  message: `Message ${id}`,
  created_at: at(id),
  ...given,
})
const talk = (id: number, messages: SupportMessage[] = []): AdminSupportConversation => ({
  id,
  status: 'waiting_on_user',
  last_message_at: at(1),
  updated_at: at(1),
  messages,
  user: { id: 10 + id, name: `User ${id}`, email: `${id}@orvixbot.example` },
})

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())
beforeEach(() => {
  isConnected.value = true
  vi.mocked(notify).mockClear()
  vi.mocked(useChannel).mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
  forgetDrafts()
  keepDraftsOf('2')
})

/** The desk with two conversations, the first of them shown. */
async function openDesk(answer: (request: SentRequest) => unknown = () => undefined) {
  const first = talk(1, [message(1), message(2, { user_id: 0, sender: { id: 2, name: 'Arjun' } })])
  const sent = fakeService((request) => {
    const own = answer(request)
    if (own !== undefined) return own
    const id = Number(request.path.split('/').at(-1))
    if (id === 1) return { data: structuredClone(first) }
    if (id) return { data: talk(id) }
    return { data: [talk(1), talk(2)] }
  })
  let held: { desk: ReturnType<typeof useDesk>; draft: ReturnType<typeof useReply> } | undefined
  const setup = () => {
    const desk = useDesk()
    held = { desk, draft: useReply(desk) }
    return () => null
  }
  mount({ setup })
  if (!held) throw new Error('No desk')
  await held.desk.load()
  await held.desk.select(1)
  const handlers = vi.mocked(useChannel).mock.calls[0]?.[1] as Record<string, (payload: unknown) => void>
  const tell = (sent: SupportMessage) => handlers['.SupportMessageCreated']?.({ message: sent })
  const thread = () => held?.draft.thread.value.map(({ id, side, sender }) => [id, side, sender?.name])
  const paths = () => sent.map(({ verb, path }) => `${verb} ${path.replace('/v1/admin/support/conversations', '')}`)
  return { ...held, first, sent, tell, thread, paths, type: handlers['.SupportUserTyping'] }
}

const BEFORE = [
  [1, 'user', undefined],
  [2, 'staff', 'Arjun'],
]

it('holds a message once, on the side where it arrived, and brings its card up to date', async () => {
  const { desk, first, tell, thread, type } = await openDesk()
  type?.({ conversation_id: 1 })
  expect(desk.isTyping.value).toBe(true)
  tell(message(3))
  tell(message(3))
  expect(desk.isTyping.value).toBe(false)
  tell(message(4, { user_id: 0 }))
  tell(message(5, { conversation_id: 2 }))
  expect(thread()).toEqual([...BEFORE, [3, 'user', 'User'], [4, 'staff', 'User']])
  expect(
    desk.conversations.value.map(({ status, updated_at, last_message }) => [status, updated_at, last_message]),
  ).toEqual([
    ['waiting_on_admin', at(4), 'Message 4'],
    ['waiting_on_admin', at(5), 'Message 5'],
  ])

  // The answer to the next reading holds message 3 already, but message 4 not yet.
  first.messages?.push(message(3))
  await desk.reread()
  expect(thread()).toEqual([...BEFORE, [3, 'user', 'User'], [4, 'staff', 'User']])
  expect(desk.shown.value?.status).toBe('waiting_on_admin')

  tell(message(7))
  tell(message(6))
  expect(thread()?.map(([id]) => id)).toEqual([1, 2, 3, 4, 6, 7])
})

it('silently reads everything again once a broken connection is back', async () => {
  const { desk, paths } = await openDesk()
  isConnected.value = false
  await nextTick()
  isConnected.value = true
  await nextTick()
  expect(desk.loading.value).toBe(false)
  vi.mocked(useChannel).mock.calls[0]?.[2]?.joined?.('support.conversation.1')
  await flushPromises()
  expect(paths().slice(2)).toEqual(['get ', 'get /1'])
})

it('reads the list again for what was written before a channel was joined, but not once staff act as a user', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { paths } = await openDesk()
  const join = async () => {
    vi.mocked(useChannel).mock.calls[0]?.[2]?.joined?.('support.conversation.2')
    await vi.advanceTimersByTimeAsync(1000)
  }
  await join()
  expect(paths().slice(2)).toEqual(['get '])
  endSession()
  await join()
  expect(paths().slice(2)).toEqual(['get '])
})

it('shows what was written after a conversation was read and before its channel was joined', async () => {
  const answer = deferred<unknown>()
  const answers = [answer.promise, { data: talk(2, [message(3)]) }]
  const { desk, thread } = await openDesk(({ path }) => (path.endsWith('/2') ? answers.shift() : undefined))
  void desk.select(2)
  vi.mocked(useChannel).mock.calls[0]?.[2]?.joined?.('support.conversation.2')
  answer.resolve({ data: talk(2) })
  await flushPromises()
  expect(thread()).toEqual([[3, 'user', undefined]])
})

it('closes the conversation that was shown at the press, whichever is shown by then', async () => {
  const closed = deferred<unknown>()
  let talks = [talk(1), talk(2)]
  const { desk } = await openDesk(({ path }) => {
    if (path.endsWith('/close')) return closed.promise
    return path.endsWith('/conversations') ? { data: talks } : undefined
  })
  const first = desk.shown.value
  if (first) void desk.close(first)
  await desk.select(2)
  talks = [{ ...talk(1), status: 'closed' }, talk(2)]
  closed.resolve({})
  await flushPromises()
  expect(desk.conversations.value.map(({ status }) => status)).toEqual(['closed', 'waiting_on_user'])
  expect(desk.shown.value?.status).toBe('waiting_on_user')
})

it('sends what was written, and keeps what is written meanwhile', async () => {
  const answered = deferred<unknown>()
  const { desk, draft, sent, tell, thread } = await openDesk(({ path }) =>
    path.endsWith('/messages') ? answered.promise : undefined,
  )
  draft.form.value.text = '  '
  await draft.send()
  expect(sent).toHaveLength(2)

  draft.form.value.text = ' Look here '
  draft.addFiles([...'1234567'].map((name) => new File(['x'], name)))
  expect(notify).toHaveBeenCalledExactlyOnceWith('warning', 'Maximum 5 files allowed.')
  draft.form.value.rows = [[{ ...newEntry(), text: 'Yes', callback: 'yes' }]]
  const sending = draft.send()
  await nextTick()
  draft.form.value.text = 'And'
  void draft.send()
  await flushPromises()
  expect(sent).toHaveLength(3)
  const form = sent[2]?.body as FormData
  expect([form.get('message'), form.get('action_buttons')]).toEqual([
    'Look here',
    '[[{"text":"Yes","callback":"yes"}]]',
  ])
  expect(form.getAll('attachments[]').map((file) => (file as File).name)).toEqual(['3', '4', '5', '6', '7'])

  // The channel brings a copy of the reply before the request is answered.
  tell(message(3, { user_id: 0 }))
  expect(thread()).toEqual([...BEFORE, [0, 'staff', 'You']])
  answered.resolve({ data: message(3, { user_id: 0 }) })
  await sending
  expect(thread()).toEqual([...BEFORE, [3, 'staff', 'You']])
  expect(draft.form.value.text).toBe('And')
  expect(draft.form.value.files).toEqual([])
  expect(draft.form.value.rows).toEqual([])
  await desk.reread()
  expect(thread()?.at(-1)).toEqual([3, 'staff', 'You'])
})

it.each([
  ['a refusal', new Refusal(503), 'Failed to send reply', 0],
  ['success: false', { success: false }, 'Failed to send reply', 2],
  ['no answer', new Refusal(504), UNKNOWN_OUTCOME, 2],
])('keeps the reply after %s', async (_, answer, notice, rereads) => {
  const { draft, sent, thread } = await openDesk(({ path }) => (path.endsWith('/messages') ? answer : undefined))
  draft.form.value.text = 'Hello'
  draft.form.value.rows = [[{ ...newEntry(), text: 'Yes', callback: 'yes' }]]
  await draft.send()
  await flushPromises()
  expect(vi.mocked(notify).mock.calls.map(([, text]) => text)).toEqual([notice])
  expect(draft.form.value.text).toBe('Hello')
  expect(draft.form.value.rows.length).toBe(1)
  expect(draft.sending.value).toBe(false)
  expect(thread()).toEqual(BEFORE)
  expect(sent.length - 3).toBe(rereads)
})

it('brings a reply that failed back to its own conversation, never longer than may be sent', async () => {
  const answer = deferred<unknown>()
  const { desk, draft } = await openDesk(({ path }) => (path.endsWith('/messages') ? answer.promise : undefined))
  draft.form.value.text = 'First'
  const sending = draft.send()
  await nextTick()
  expect(draft.most.value.characters).toBe(5000 - 'First\n'.length)
  draft.form.value.text = 'Then'

  await desk.select(2)
  draft.form.value.text = 'To the other'
  answer.resolve(new Refusal(422))
  await sending
  expect(draft.form.value.text).toBe('To the other')
  expect(draft.most.value.characters).toBe(5000)
  await desk.select(1)
  expect(draft.form.value.text).toBe('First\nThen')
})

it('sends nothing while another conversation than the chosen one is shown, or after a failed load', async () => {
  const other = deferred<unknown>()
  let isDown = false
  const { desk, draft, sent } = await openDesk(({ path }) => {
    if (path.endsWith('/2')) return other.promise
    return isDown ? new Refusal(500) : undefined
  })
  const loading = desk.select(2)
  draft.form.value.text = 'Hello'
  await draft.send()
  other.resolve(new Refusal(500))
  await loading
  await draft.send()
  expect(desk.shown.value?.id).toBe(1)
  expect(draft.canSend.value).toBe(false)
  expect(sent.filter(({ verb }) => verb === 'post')).toEqual([])

  await desk.select(1)
  draft.form.value.text = 'Hello'
  expect(draft.canSend.value).toBe(true)
  isDown = true
  await desk.reread()
  expect(draft.canSend.value).toBe(false)
})

it('empties the field once a reply without an answer is seen in the conversation', async () => {
  const { desk, draft, first } = await openDesk(({ path }) =>
    path.endsWith('/messages') ? new Refusal(504) : undefined,
  )
  draft.form.value.text = 'Message 2'
  await draft.send()
  expect(draft.form.value.text).toBe('Message 2')
  draft.form.value.text += ' and more'
  first.messages?.push(message(3, { user_id: 0, message: 'Message 2', sender: { id: 2, name: 'Arjun' } }))
  await desk.reread()
  await nextTick()
  expect(draft.form.value.text).toBe('and more')
})
