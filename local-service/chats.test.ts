import { afterEach, beforeEach, expect, it } from 'vitest'
import type { AdminSupportConversation, SupportConversation, SupportMessage, SupportStats } from '@/types/support'
import { connect, startService, type RunningService } from './runningService'
import { addMessage, SUPPORT_TEAM } from './world/support'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 1 } })
  token = running.tokenOf('New user')
})
afterEach(() => running.stop())

async function post<Body>(path: string, parts: Record<string, string | File>): Promise<{ status: number; data: Body }> {
  const body = new FormData()
  for (const [name, part] of Object.entries(parts)) body.append(name, part)
  const headers = { authorization: `Bearer ${token}` }
  const response = await fetch(`http://${running.host}/api/v1/support/conversations${path}`, {
    method: 'POST',
    headers,
    body,
  })
  return { status: response.status, data: ((await response.json()) as { data: Body }).data }
}

/** Opens a connection that listens to all of these channels, as one page does. */
async function listen(...channels: string[]) {
  const line = await connect(running, token)
  for (const channel of channels) {
    const { body } = await line.authorise(channel)
    line.tell('pusher:subscribe', { channel, ...body })
    await line.next('pusher_internal:subscription_succeeded')
  }
  return line
}

it('has the support team write and answer, unless a colleague was faster', async () => {
  const { data: talk } = await post<SupportConversation>('', {
    subject: 'Hours',
    message: 'What are the trading hours?',
  })
  const line = await listen(`private-support.conversation.${talk.id}`)
  running.pass(3)
  expect(await line.next('SupportUserTyping')).toEqual({ conversation_id: talk.id })
  running.pass(3)
  const { message } = await line.next<{ message: SupportMessage }>('SupportMessageCreated')
  expect(message).toMatchObject({ user_id: 0, message: expect.stringContaining('9:15 am') as string })

  await post(`/${talk.id}/messages`, { message: 'And on Saturdays?' })
  const held = running.service.world.conversations.find(({ id }) => id === talk.id)
  if (held) addMessage(running.service.world, held, SUPPORT_TEAM, { message: 'No.' })
  running.pass(10)
  expect(held?.messages.map(({ message }) => message?.slice(0, 4))).toEqual(['What', 'Bots', 'And ', 'No.'])
})

it('notifies users of an answer unless they have its conversation open', async () => {
  const { world } = running.service
  const { data: talk } = await post<SupportConversation>('', { subject: 'Hours', message: 'Hello?' })
  const userId = world.conversations.find(({ id }) => id === talk.id)?.userId
  const told = () => world.notifications.filter(({ title }) => title === 'Support has answered').length
  const ofTheUser = `private-user.${userId}`
  await listen(ofTheUser)
  const before = told()
  running.pass(6)
  expect(told()).toBe(before + 1)

  await listen(ofTheUser, `private-support.conversation.${talk.id}`)
  await post(`/${talk.id}/messages`, { message: 'And on Saturdays?' })
  running.pass(6)
  expect(world.conversations.find(({ id }) => id === talk.id)?.messages).toHaveLength(4)
  expect(told()).toBe(before + 1)
})

it('shows the staff every conversation, tells them who has written, and has the user go on after a reply', async () => {
  interface Told<Data> {
    data: Data
  }
  const staff = running.tokenOf('Administrator')
  const { data: talk } = await post<SupportConversation>('', { subject: 'Hours', message: 'Hello?' })
  const ask = <Data>(verb: string, path: string, body?: object, as = staff) =>
    running.send<Told<Data>>(verb, `/api/v1/admin/support${path}`, as, body)
  expect((await ask('GET', '/conversations', undefined, token)).status).toBe(403)

  const { body: list } = await ask<AdminSupportConversation[]>('GET', '/conversations')
  expect(list.data[0]).toMatchObject({ id: talk.id, status: 'waiting_on_admin', user: { name: 'Nikhil Rao' } })
  const { body: summary } = await ask<{ stats: SupportStats }>('GET', '/dashboard')
  const { total, ...others } = summary.data.stats
  expect(total).toEqual(list.data.length)
  expect(Object.values(others).reduce((sum, count) => sum + count)).toEqual(list.data.length)

  const form = new FormData()
  form.append('action_buttons', '[[{"text":"Yes","callback":"yes"}]]')
  const address = `http://${running.host}/api/v1/admin/support/conversations/${talk.id}/messages`
  running.pass(600)
  await fetch(address, { method: 'POST', headers: { authorization: `Bearer ${staff}` }, body: form })
  running.pass(6)
  const { body: opened } = await ask<AdminSupportConversation>('GET', `/conversations/${talk.id}`)
  expect(opened.data.messages?.map(({ sender, action_buttons }) => [sender?.name, action_buttons?.length])).toEqual([
    [undefined, undefined],
    ['Support team', undefined],
    ['Support team', 1],
    [undefined, undefined],
  ])
  expect(opened.data.stats?.todo).toEqual({ percent: 25, completed: 1, total: 4 })
})

it('serves attached files, and takes no file that could pass for a page', async () => {
  const { data: talk } = await post<SupportConversation>('', {
    message: 'Look',
    'attachments[]': new File(['a,b'], 'A.CSV'),
  })
  const [file] = talk.message?.attachment_data ?? []
  const served = await fetch(file?.url ?? '')
  expect(file?.original_name).toBe('A.CSV')
  expect(served.headers.get('content-type')).toBe('text/csv; charset=utf-8')
  expect(await served.text()).toBe('a,b')
  const refused = await post(`/${talk.id}/messages`, { 'attachments[]': new File(['<script>'], 'page.html') })
  expect(refused.status).toBe(422)
})

it('answers a question to the assistant over the user’s own channel', async () => {
  const line = await listen(
    `private-user.ai-chat.${running.service.world.people.find(({ email }) => email.startsWith('new@'))?.id}`,
  )
  const asked = await running.send<{ message: { id: number } }>('POST', '/api/v1/ai-chat/ask', token, {
    message: 'My bots',
  })
  const next = async () =>
    (await line.next<{ message: { id: number; role: string } }>('UserAiChatMessageCreated')).message
  expect(await next()).toMatchObject({ id: asked.body.message.id, role: 'user' })
  running.pass(3)
  const answer = await next()
  expect(answer.role).toBe('assistant')

  const history = async (query: string) =>
    (
      await running.send<{ messages: { id: number }[]; has_more: boolean }>(
        'GET',
        `/api/v1/ai-chat/history?${query}`,
        token,
      )
    ).body
  expect(await history('limit=1')).toMatchObject({ messages: [{ id: answer.id }], has_more: true })
  expect(await history(`limit=20&before=${answer.id}`)).toMatchObject({
    messages: [{ id: asked.body.message.id }],
    has_more: false,
  })
  expect((await history(`since=${asked.body.message.id}`)).messages).toHaveLength(1)
})
