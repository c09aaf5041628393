import { AxiosError } from 'axios'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useAdminAiChatStore } from './adminAiChatStore'

const KEY = 'ai_chat_messages'
const talk = (count: number) =>
  Array.from({ length: count }, (_, at) => ({
    id: `${at}`,
    role: at % 2 ? 'assistant' : 'user',
    content: `${at + 1}`,
    timestamp: at,
  }))

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

it.each([
  [JSON.stringify(talk(45)), 30],
  ['{"no": "list"}', 0],
  ['{broken', 0],
  [JSON.stringify([null, 'text', ...talk(2)]), 2],
])('reads the stored conversation %.20s…', (text, count) => {
  localStorage.setItem(KEY, text)
  expect(useAdminAiChatStore().messages).toHaveLength(count)
})

it('asks with the last 19 messages before the question, and stores the last 30', async () => {
  const sent = fakeService(() => ({ reply: 'Fine', model: 'm' }))
  localStorage.setItem(KEY, JSON.stringify(talk(24)))
  const chat = useAdminAiChatStore()
  await chat.sendMessage('  How is it? ')
  const { message, history } = sent[0]?.body as { message: string; history: { content: string }[] }
  expect(sent[0]?.path).toBe('/v1/admin/ai-chat/ask')
  expect(message).toBe('How is it?')
  expect(history.map(({ content }) => Number(content))).toEqual(Array.from({ length: 19 }, (_, at) => at + 6))
  expect(chat.messages.at(-1)).toMatchObject({ role: 'assistant', content: 'Fine', error: false, model: 'm' })

  for (let more = 0; more < 4; more++) await chat.sendMessage('More')
  expect(chat.messages).toHaveLength(34)
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toHaveLength(30)
})

it.each<[string, unknown, string, boolean]>([
  ['a reply in `data`', { data: { reply: 'Inner' } }, 'Inner', false],
  ['an empty reply', { reply: '' }, 'No response received.', false],
  ['a flagged reply', { reply: 'Tool failed', error: true }, 'Tool failed', true],
  ['two reasons', new Refusal(422, { errors: { message: ['Too long', 'Too odd'] } }), 'Too long. Too odd', true],
  ['no reason', new Refusal(422), 'Invalid request.', true],
  ['no right', new Refusal(403), 'You are not authorized. Please log out and log back in.', true],
  ['a broken service', new Refusal(503), 'The AI service is currently unavailable. Please try again later.', true],
  ['another failure', new Refusal(404), 'Sorry, something went wrong. Please try again.', true],
])('shows %s', async (_, answer, content, error) => {
  fakeService(() => answer)
  const chat = useAdminAiChatStore()
  await chat.sendMessage('Hello')
  expect(chat.messages.at(-1)).toMatchObject({ content, error })
  expect(chat.loading).toBe(false)
})

it('says that an answer took too long', async () => {
  fakeService(() => Promise.reject(new AxiosError('timeout of 130000ms exceeded', 'ECONNABORTED')))
  const chat = useAdminAiChatStore()
  await chat.sendMessage('Hello')
  expect(chat.messages.at(-1)?.content).toBe('The request timed out. Please try a shorter message or try again later.')
})

it('drops an answer for a session that has ended, but tells why it was refused', async () => {
  const answer = deferred<unknown>()
  fakeService(() => answer.promise)
  const chat = useAdminAiChatStore()
  const asked = chat.sendMessage('Hello')
  endSession()
  answer.resolve({ reply: 'Secret figures' })
  await asked
  expect(chat.messages).toHaveLength(1)

  fakeService(() => {
    endSession()
    return new Refusal(401)
  })
  await chat.sendMessage('Hello again')
  expect(chat.messages.at(-1)?.content).toContain('not authorized')
})

it('goes on with what another tab has written, and ends with it', async () => {
  fakeService(() => ({ reply: 'Fine' }))
  const chat = useAdminAiChatStore()
  const texts = () => chat.messages.map(({ content }) => content)
  localStorage.setItem(KEY, JSON.stringify(talk(2)))
  await chat.sendMessage('Here')
  expect(texts()).toEqual(['1', '2', 'Here', 'Fine'])
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toHaveLength(4)

  localStorage.removeItem(KEY)
  window.dispatchEvent(new StorageEvent('storage', { key: KEY, newValue: null }))
  expect(texts()).toEqual([])
})
