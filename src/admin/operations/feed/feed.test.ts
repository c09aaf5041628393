import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import MarketFeedManagerPage from './MarketFeedManagerPage.vue'
import { ageText, pendingTone, rateUse, titled, waitingJobs } from './texts'
import TokenDialog from './TokenDialog.vue'
import { changesIn, formOf } from './tokenForm'
import { useFeedTokens, type FeedTokens } from './useFeedTokens'
import { useMarketFeed } from './useMarketFeed'
import { useQuickActions } from './useQuickActions'

vi.mock('@/shared/steps/notify')
vi.spyOn(console, 'error').mockReturnValue()

beforeEach(() => {
  setActivePinia(createPinia())
  useAuthStore().accessToken = 'token'
})

/** Holds all requests until the test answers them. `answer` finds a request by the end of its path. */
function heldService() {
  const waiting: { path: string; answer: (reply: unknown) => void }[] = []
  const sent = fakeService(({ path }) => {
    const { promise, resolve } = deferred<unknown>()
    waiting.push({ path, answer: resolve })
    return promise
  })
  async function answer(end: string, reply: unknown) {
    const place = waiting.findIndex(({ path }) => path.endsWith(end))
    const [held] = waiting.splice(place, 1)
    if (place < 0 || !held) throw new Error(`Nobody asked for ${end}`)
    held.answer(reply)
    await flushPromises()
  }
  return { sent, answer }
}

const told = (type: string) => ({ status: { type } })
const inScope = <Result>(use: () => Result) => effectScope().run(use) as Result

it("takes the feed's type from either load, but not from an answer that was asked for before a switch", async () => {
  const { sent, answer } = heldService()
  const feed = inScope(useMarketFeed)
  await flushPromises()
  await answer('/status', told('api'))
  expect(feed.type.value).toBe('api')
  await feed.switchTo('api')
  expect(sent).toHaveLength(2)

  void feed.switchTo('websocket')
  await flushPromises()
  await answer('/switch/websocket', {})
  await answer('/machine-feed-type', { type: 'api' })
  expect(feed.type.value).toBe('websocket')
  await answer('/machine-feed-type', { type: 'websocket' })
  await answer('/status', {})
  expect(feed.type.value).toBe('hybrid')
})

it('keeps the type when a switch is refused, and says why', async () => {
  const asked = { ...told('api'), type: 'api' }
  fakeService(({ path }) => (path.includes('/switch/') ? new Refusal(409, { message: 'Not now' }) : asked))
  const feed = inScope(useMarketFeed)
  await flushPromises()
  await feed.switchTo('hybrid')
  expect(feed.type.value).toBe('api')
  expect(notify).toHaveBeenCalledWith('negative', 'Not now')
})

it.each([
  ['as shown', [{ id: 1, name: 'One', is_active: true }], 1, ['positive', 'Token deactivated']],
  ['off already', [{ id: 1, name: 'One', is_active: false }], 0, ['warning', expect.stringContaining('left as it is')]],
  ['gone', [], 0, ['warning', expect.stringContaining('left as it is')]],
  ['unknown, as its load failed', new Refusal(500), 0, ['negative', 'Failed to toggle token']],
])('switches a token off only where it still is on: it is %s', async (_, now, toggles, notice) => {
  const shown = { id: 1, name: 'One', is_active: true, is_valid: true, has_token: true }
  const sent = fakeService(({ verb }) => {
    if (verb === 'post') return {}
    return now instanceof Refusal ? now : { tokens: now }
  })
  const { toggle } = inScope(() => useFeedTokens(vi.fn()))
  await flushPromises()
  await toggle.run(shown)
  expect(sent.filter(({ path }) => path.endsWith('/tokens/1/toggle-active'))).toHaveLength(toggles)
  expect(notify).toHaveBeenLastCalledWith(...notice)
})

it('switches each of two tokens that are pressed in a row', async () => {
  const tokens = [1, 2].map((id) => ({ id, name: `${id}`, is_active: true, is_valid: true, has_token: true }))
  const sent = fakeService(({ verb }) => (verb === 'post' ? {} : { tokens }))
  const { toggle } = inScope(() => useFeedTokens(vi.fn()))
  await flushPromises()
  await Promise.all(tokens.map((token) => toggle.run(token)))
  const switched = sent.filter(({ verb }) => verb === 'post').map(({ path }) => path.split('/').at(-2))
  expect(switched).toEqual(['1', '2'])
})

it('opens the form with the present state of a token, and takes a deleted token off the list', async () => {
  const shown = { id: 1, name: 'Old', is_active: true, is_valid: true, has_token: true }
  const deleted = { ...shown, id: 2 }
  const now = { ...shown, name: 'New' }
  fakeService(() => ({ tokens: [now] }))
  const edit = vi.fn()
  const { find, tokens } = inScope(() => useFeedTokens(edit))
  await find.run(shown)
  await find.run(deleted)
  await flushPromises()
  expect(edit).toHaveBeenCalledExactlyOnceWith(now)
  expect(tokens.value).toEqual([now])
})

it('keeps the form for a new token open when another token arrives late', async () => {
  const token = { id: 1, name: 'One', is_active: true, is_valid: true, has_token: true }
  const late = deferred<unknown>()
  let isOpen = false
  fakeService(({ path }) => {
    if (!path.endsWith('/tokens')) return { status: {} }
    if (isOpen) return late.promise
    return { tokens: [token] }
  })
  const slot = { template: '<div><slot /></div>' }
  const stubs = {
    QPage: slot,
    LoadState: slot,
    PageHeader: true,
    HubFigures: true,
    FeedPanels: true,
    FeedTypePanel: true,
    QuickActionsPanel: true,
    RecentActions: true,
    MarketFeedActionDialog: true,
    AccessTokens: { name: 'AccessTokens', props: ['state'], emits: ['add'], template: '<i />' },
    TokenDialog: { name: 'TokenDialog', props: ['modelValue', 'token'], template: '<i />' },
  }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: slot }] })
  const page = mount(MarketFeedManagerPage, { global: { plugins: [router], stubs } })
  await flushPromises()
  isOpen = true
  const list = page.getComponent(stubs.AccessTokens)
  const { find }: FeedTokens = list.props('state')
  void find.run(token)
  list.vm.$emit('add')
  late.resolve({ tokens: [token] })
  await flushPromises()
  expect(page.getComponent(stubs.TokenDialog).props()).toEqual({ modelValue: true, token: null })
  page.unmount()
})

it('asks about the action that was chosen last, with the count of its own records', async () => {
  const { sent, answer } = heldService()
  const quick = inScope(() => useQuickActions(() => Promise.resolve(true)))
  void quick.open('force-update-all')
  void quick.open('clean-all')
  await flushPromises()
  await answer('/count/instruments', { count: 500, breakdown: { options: 500 } })
  expect(quick.isOpen.value).toBe(false)
  await answer('/count/all-records', { count: 7 })
  expect(quick.isOpen.value).toBe(true)
  const question = quick.question.value
  expect(question).toEqual({ id: 'clean-all', affectedCount: 7, breakdown: {}, estimate: { affected_records: 7 } })

  if (question) void quick.dispatch.run(question)
  await flushPromises()
  expect(sent.at(-1)).toMatchObject({ verb: 'post', path: expect.stringMatching('/actions/clean/all$'), body: {} })
  await answer('/actions/clean/all', { success: false, message: 'Busy' })
  expect(quick.isOpen.value).toBe(true)
})

it('never fills in secrets, and sends only those that were typed', () => {
  const token = {
    id: 1,
    name: 'One',
    provider_uid: 'AB1',
    is_active: false,
    is_valid: true,
    has_token: true,
    access_token: 'secret',
  }
  const form = formOf(token)
  expect(form).toMatchObject({ access_token: '', api_key: '', api_secret: '' })
  expect(changesIn({ ...form, provider_uid: '' })).toEqual({ name: 'One', provider_uid: null, is_active: false })
  expect(changesIn({ ...form, api_key: 'new' })).toMatchObject({ api_key: 'new', provider_uid: 'AB1' })
})

it('saves only what was changed in the form, over the present state of the token', async () => {
  const edited = { id: 1, name: 'One', provider_uid: 'A', is_active: true, is_valid: true, has_token: true }
  const sent = fakeService(() => ({ tokens: [{ ...edited, provider_uid: 'B', is_active: false }] }))
  const FormDialog = { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' }
  const FieldSet = { name: 'FieldSet', emits: ['update:modelValue'], template: '<i />' }
  const props = { modelValue: false, token: edited, load: () => Promise.resolve(true) }
  const dialog = mount(TokenDialog, { props, global: { stubs: { FormDialog, FieldSet } } })
  await dialog.setProps({ modelValue: true })
  dialog.getComponent(FieldSet).vm.$emit('update:modelValue', { name: 'Two' })
  dialog.getComponent(FormDialog).vm.$emit('submit')
  await flushPromises()
  const saved = sent.find(({ verb }) => verb === 'put')
  expect(saved?.body).toEqual({ name: 'Two', provider_uid: 'B', is_active: false })
})

it('counts waiting jobs by the detailed figures first, even where they are 0', () => {
  const detailed = (pending: number | null) => ({ queues: { market_feed: { stats: { pending } } } })
  const brief = { queues: { market_feed: { pending: 5, failed: 2 } }, pending: 9 }
  expect(waitingJobs(detailed(0), brief)).toEqual({ pending: 0, failed: 2 })
  expect(waitingJobs(detailed(null), brief).pending).toBe(5)
  expect(waitingJobs(null, { pending: '9' })).toEqual({ pending: 9, failed: 0 })
  expect([0, 1, 99, 100].map(pendingTone)).toEqual(['neutral', 'warn', 'warn', 'loss'])
})

it('writes ages, keys and what is left of a limit', () => {
  const now = Date.parse('2026-03-10T12:00:00Z')
  const ages = [-60, 9, 10, 59, 60, 3600, 40 * 86_400].map((seconds) => ageText(now - seconds * 1000, now))
  expect(ages).toEqual(['just now', 'just now', '10s ago', '59s ago', '1m ago', '1h ago', '40d ago'])
  expect(['force-update', 'affected_records'].map(titled)).toEqual(['Force-Update', 'Affected Records'])
  expect([60, 50, 20].map((remaining) => rateUse({ remaining, limit: 100 }))).toEqual([
    { spent: 40, tone: 'profit' },
    { spent: 50, tone: 'warn' },
    { spent: 80, tone: 'loss' },
  ])
  expect(rateUse({ remaining: 0, limit: 0 })).toEqual({ spent: 100, tone: 'loss' })
})
