import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { notify } from '@/shared/steps/notify'
import { SENDING } from '@/shared/steps/unanswered'
import { useAuthStore } from '@/stores/authStore'
import { useSupportStore } from '@/stores/supportStore'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService, type SentRequest } from '@/testing/fakeService'
import type { ConversationStatus } from '@/types/support'
import { useConversations } from './useConversations'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const talk = (id: number, status: ConversationStatus = 'closed') => ({ id, subject: `Talk ${id}`, status })

enableAutoUnmount(afterEach)
beforeEach(() => {
  setActivePinia(createPinia())
  useAuthStore().accessToken = 'token'
  vi.spyOn(console, 'error').mockReturnValue()
})

async function visit(address: string, answer: (request: SentRequest) => unknown) {
  const sent = fakeService(answer)
  const meta = { screen: 'support' }
  const component = { template: '' }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/support', component, meta },
      { path: '/support/:id', component, meta },
      { path: '/bots', component },
    ],
  })
  await router.push(address)
  let held: ReturnType<typeof useConversations> | undefined
  const setup = () => {
    held = useConversations()
    return () => null
  }
  mount({ setup }, { global: { plugins: [router] } })
  await flushPromises()
  if (!held) throw new Error('No screen')
  const paths = () => sent.map(({ verb, path }) => `${verb} ${path.replace('/v1/support/conversations', '')}`)
  return { router, talks: held, support: useSupportStore(), sent, paths }
}

const lists =
  (...ids: number[]) =>
  ({ path, verb }: SentRequest) => {
    if (verb === 'delete') return {}
    const id = Number(path.split('/').at(-1))
    return { data: id ? { ...talk(id), messages: [] } : ids.map((id) => talk(id)) }
  }

it('opens what the address names, once for each choice, and keeps it when another screen follows', async () => {
  const { router, talks, support, paths } = await visit('/support/2', lists(1, 2, 3))
  expect(paths()).toEqual(['get ', 'get /2'])
  talks.open(1)
  talks.open(3)
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/support/3')
  expect(support.activeConversationId).toBe(3)
  expect(paths().slice(2)).toEqual(['get /3'])
  talks.open(3)
  await flushPromises()
  expect(paths().slice(3)).toEqual(['get /3'])

  talks.leaveChat()
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/support')
  expect(support.activeConversationId).toBe(null)
  talks.open(1)
  await flushPromises()
  await router.push('/bots')
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/bots')
  expect(support.activeConversationId).toBe(1)
})

it('opens nothing for an address without a number', async () => {
  const { paths, support } = await visit('/support/abc', lists(1))
  expect(paths()).toEqual(['get '])
  expect(support.activeConversationId).toBe(null)
})

it('starts one conversation at a time, and none beside an open one', async () => {
  const created = deferred<unknown>()
  const { talks, sent, router } = await visit('/support', ({ verb, path }) => {
    if (verb === 'post') return created.promise
    if (path.endsWith('/7')) return { data: talk(7, 'open') }
    return { data: [] }
  })
  const question = 'Why? '.repeat(20)
  void talks.start(question)
  void talks.start()
  created.resolve({ data: talk(7, 'open') })
  await flushPromises()
  await talks.start()
  const posts = sent.filter(({ verb }) => verb === 'post')
  expect(posts.map(({ body }) => Object.fromEntries(body as FormData))).toEqual([
    { subject: question.slice(0, 80), message: question },
  ])
  expect(router.currentRoute.value.path).toBe('/support/7')
})

it('says why a conversation could not be started, and that the list is missing', async () => {
  const { talks, support } = await visit(
    '/support/1',
    ({ verb }) => new Refusal(503, verb === 'post' ? {} : { message: 'Down' }),
  )
  expect(talks.failed.value).toBe(true)
  expect(talks.isCounted.value).toBe(false)
  expect(talks.mayStart.value).toBe(true)
  await talks.start()
  expect(notify).toHaveBeenCalledWith('negative', 'Failed to create conversation')
  fakeService(lists(1))
  await talks.refresh()
  await flushPromises()
  expect(talks.failed.value).toBe(false)
  expect(support.activeConversationId).toBe(1)
})

it('starts no other conversation beside one that has begun although its answer got lost', async () => {
  const list = deferred<unknown>()
  let isPosted = false
  const { talks, sent } = await visit('/support', ({ verb }) => {
    if (verb === 'post') {
      isPosted = true
      return new Refusal(504)
    }
    return isPosted ? list.promise : { data: [] }
  })
  const starting = talks.start('Why?')
  await flushPromises()
  expect(notify).toHaveBeenLastCalledWith('warning', SENDING.text)
  expect(talks.mayStart.value).toBe(false)
  list.resolve({ data: [talk(7, 'open')] })
  await starting
  expect(talks.starting.value).toBe(false)
  expect(talks.mayStart.value).toBe(false)
  await talks.start('Why?')
  expect(sent.filter(({ verb }) => verb === 'post')).toHaveLength(1)
})

it('loads the list before another start, when an answer got lost and the list failed too', async () => {
  let isDown = false
  const { talks, sent } = await visit('/support', ({ verb }) => {
    if (verb === 'post') isDown = true
    return isDown ? new Refusal(504) : { data: [] }
  })
  await talks.start()
  isDown = false
  await talks.start()
  expect(sent.filter(({ verb }) => verb === 'post')).toHaveLength(1)
  await talks.start()
  expect(sent.filter(({ verb }) => verb === 'post')).toHaveLength(2)
})
