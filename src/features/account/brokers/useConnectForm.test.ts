import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, nextTick, ref } from 'vue'
import { notify } from '@/shared/steps/notify'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import { showPage } from '@/testing/showPage'
import type { BrokerProvider } from '@/types/broker'
import type { DematAccount } from '@/types/demateAccount'
import { useConnectForm } from './useConnectForm'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const brokers: BrokerProvider[] = [
  { id: 1, slug: 'upstox', name: 'Upstox', auth_flow: 'oauth2_code', credential_fields: ['api_key', 'api_secret'] },
  {
    id: 5,
    slug: 'kotak',
    name: 'Kotak Securities',
    auth_flow: 'totp',
    credential_fields: ['consumer_key', 'mobile', 'ucc', 'mpin', 'totp_secret', 'shoe_size'],
  },
]
const held: DematAccount = { id: 7, name: 'Mine', demate_provider_key: 'upstox', key: 'KEY', demate_provider_id: 'U1' }
const preview = (more: object = {}) => ({ data: { hasAccount: false, orderManagerIps: [], ...more } })

const assign = vi.fn()
let service: ReturnType<typeof fakeMethods>

beforeEach(() => {
  vi.mocked(notify).mockClear()
  assign.mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(window.location, 'assign').mockImplementation(assign)
  service = fakeMethods({ redirectUrlPreview: preview() })
})

async function open({ first, initialBroker = '' }: { first?: DematAccount; initialBroker?: string } = {}) {
  const account = ref(first)
  service.answers.accountList = { data: first ? [first] : [] }
  const loadAccounts = vi.fn<(id?: number) => Promise<boolean>>().mockResolvedValue(true)
  const close = vi.fn()
  let form: ReturnType<typeof useConnectForm> | undefined
  mount(
    defineComponent({
      setup() {
        form = useConnectForm({
          account: () => account.value,
          brokers: () => brokers,
          initialBroker: () => initialBroker,
          loadAccounts,
          close,
        })
        return () => null
      },
    }),
  )
  if (!form) throw new Error('There is no form')
  await flushPromises()
  return { ...form, account, loadAccounts, close }
}

const sent = (method: string) => service.requests.filter(({ body }) => body.method === method).map(({ body }) => body)

test('what was entered goes to the place where the broker’s session looks for it', async () => {
  service.answers.connectBroker = { success: true }
  const form = await open({ initialBroker: 'kotak' })
  await form.submit()
  expect(form.problem.value?.text).toBe(
    'Enter Consumer Key (access token), Registered mobile (+91…), UCC, MPIN, TOTP Secret.',
  )
  expect(sent('connectBroker')).toEqual([])

  form.entered.value = { consumer_key: ' C ', mobile: '+91', ucc: 'U', mpin: '1', totp_secret: 'T' }
  await form.submit()
  expect(sent('connectBroker')).toEqual([
    {
      method: 'connectBroker',
      provider_id: 5,
      credentials: {
        key: 'C',
        secret: '',
        provider_uid: '',
        name: 'Kotak Securities',
        session_meta: { mobile: '+91', ucc: 'U', mpin: '1', totp_secret: 'T' },
      },
    },
  ])
  expect(notify).toHaveBeenCalledExactlyOnceWith('positive', 'Kotak Securities connected')
  expect(form.close).toHaveBeenCalled()
})

test('a first Upstox account is saved, its own callback is shown, and only then the broker’s page opens', async () => {
  const form = await open()
  form.entered.value = { api_key: 'K', api_secret: 'S' }
  service.answers.connectBroker = {
    requires_redirect: true,
    redirect_url: 'https://broker.example/allow',
    demate_id: '9',
  }
  service.answers.redirectUrlPreview = preview({ hasAccount: true, redirectUrl: 'https://orvix.example/callback/9' })
  await form.submit()
  await flushPromises()
  expect(form.loadAccounts).toHaveBeenCalledExactlyOnceWith(9)
  expect(sent('redirectUrlPreview').at(-1)).toMatchObject({ data: { broker: 'upstox', id: 9 } })
  expect(form.setup.preview.value.redirectUrl).toBe('https://orvix.example/callback/9')
  expect(assign).not.toHaveBeenCalled()

  // A correction has to be saved, too, and on the same account.
  form.entered.value.api_key = 'K2'
  await nextTick()
  await form.submit()
  expect(sent('connectBroker')[1]).toMatchObject({ demate_id: 9, credentials: { key: 'K2' } })
  expect(assign).toHaveBeenCalledExactlyOnceWith('https://broker.example/allow')
})

test('who comes back from the broker’s page finds the form free, and the account and its setup loaded', async () => {
  service.answers.connectBroker = { requires_redirect: true, redirect_url: 'https://broker.example/allow' }
  const form = await open({ first: held })
  await form.submit()
  showPage('hidden')
  await flushPromises()
  expect(assign.mock.calls.length).toBe(1)
  expect(form.busy.value).toBe(true)
  expect(form.loadAccounts.mock.calls.length).toBe(0)
  service.answers.redirectUrlPreview = preview({ redirectUrl: 'https://orvix.example/callback/7' })
  showPage('visible')
  await flushPromises()
  expect(form.busy.value).toBe(false)
  expect(form.loadAccounts.mock.calls.length).toBe(1)
  expect(form.setup.preview.value.redirectUrl).toBe('https://orvix.example/callback/7')
})

test('a stored account shows no secret and needs none, until its broker changes', async () => {
  const form = await open({ first: held })
  expect(form.entered.value).toEqual({ api_key: 'KEY' })
  expect(form.needsAll.value).toBe(false)
  expect(form.isReplacing.value).toBe(false)
  form.choose('kotak')
  expect(form.entered.value).toEqual({})
  expect(form.needsAll.value).toBe(true)
  expect(form.isReplacing.value).toBe(true)

  const paper = await open({ first: { ...held, is_mock: true } })
  expect(paper.label.value).toBe('')
  expect(paper.entered.value).toEqual({})
  expect(paper.needsAll.value).toBe(true)
  expect(paper.isReplacing.value).toBe(false)
})

const elsewhere: DematAccount = { ...held, name: 'Renamed', key: 'NEW KEY' }

test.each([
  ['nothing', {}, '', { name: 'Renamed', key: 'NEW KEY', secret: '' }],
  ['the name', {}, 'Own', { name: 'Own', key: 'NEW KEY', secret: '' }],
  ['the key', { api_key: 'OWN' }, '', { name: 'Renamed', key: 'OWN', secret: '' }],
  ['the key to nothing', { api_key: ' ' }, '', { name: 'Renamed', key: 'NEW KEY', secret: '' }],
  [
    'a secret, which belongs to the key beside it',
    { api_secret: 'S' },
    '',
    { name: 'Renamed', key: 'KEY', secret: 'S' },
  ],
])('who has changed %s leaves the rest as another device has saved it', async (_, typed, name, credentials) => {
  service.answers.connectBroker = { success: true }
  const form = await open({ first: held })
  Object.assign(form.entered.value, typed)
  if (name) form.label.value = name
  service.answers.accountList = { data: [elsewhere] }
  form.account.value = elsewhere
  await form.submit()
  expect(sent('connectBroker')).toMatchObject([{ demate_id: 7, credentials }])
})

test.each([
  ['connected', undefined],
  ['moved to another broker', { ...held, demate_provider_key: 'kotak' }],
  ['given a real broker', { ...held, is_mock: true }],
])('an account that another device has %s meanwhile is shown before anything replaces it', async (_, first) => {
  service.answers.connectBroker = { success: true }
  const form = await open({ first, initialBroker: 'upstox' })
  form.entered.value = { api_key: 'K', api_secret: 'S' }
  service.answers.accountList = { data: [held] }
  form.loadAccounts.mockImplementation(() => {
    form.account.value = held
    return Promise.resolve(true)
  })
  await form.submit()
  expect(sent('connectBroker')).toEqual([])
  expect(form.problem.value?.text).toContain('was changed elsewhere')
  await form.submit()
  expect(sent('connectBroker')).toMatchObject([{ demate_id: 7, credentials: { key: 'K', secret: 'S' } }])
})

test.each([
  [{ success: false, error: 'Wrong PIN' }, 'Wrong PIN', false, 1],
  [{ success: false }, 'The broker rejected these credentials.', false, 1],
  [
    { success: true, provisioning: true, demate_id: 9 },
    'An order manager is being provisioned. Retry in a few minutes.',
    true,
    1,
  ],
  [{ requires_redirect: true, redirect_url: 'javascript:alert(1)' }, 'Could not connect the broker.', false, 0],
  [new Refusal(422, { message: 'Closed at night' }), 'Closed at night', false, 1],
  [new Refusal(503), 'Could not connect the broker.', false, 0],
])('the answer %o keeps what was typed, and a text says why', async (answer, text, isSaved, loads) => {
  service.answers.connectBroker = answer
  const form = await open()
  form.entered.value = { api_key: 'K', api_secret: 'S' }
  await form.submit()
  await flushPromises()
  expect(form.problem.value?.text).toBe(text)
  expect(form.entered.value).toEqual({ api_key: 'K', api_secret: 'S' })
  expect(form.loadAccounts).toHaveBeenCalledTimes(loads)
  expect(form.isWritten.value).toBe(!isSaved)
  expect(form.close.mock.calls).toEqual([])
  expect(assign.mock.calls).toEqual([])
  form.choose('kotak')
  expect(form.problem.value).toBeNull()
})

test('without an answer the accounts are loaded before anything is sent again', async () => {
  service.answers.connectBroker = new Refusal(504)
  const form = await open()
  form.entered.value = { api_key: 'K', api_secret: 'S' }
  form.loadAccounts.mockResolvedValueOnce(false)
  await form.submit()
  await form.submit()
  expect(form.loadAccounts.mock.calls.length).toBe(2)
  expect(sent('connectBroker').length).toBe(1)
})

test('what is told of another broker is not shown', async () => {
  delete service.answers.redirectUrlPreview
  const form = await open({ first: held })
  form.choose('kotak')
  await flushPromises()
  const [ofUpstox, ofKotak] = service.requests
  ofKotak?.answer(preview({ orderManagerIps: ['203.0.113.1'] }))
  await flushPromises()
  ofUpstox?.answer(preview({ hasAccount: 'true', orderManagerIps: 'none', redirectUrl: 'https://a.example' }))
  await flushPromises()
  expect(form.setup.preview.value).toMatchObject({ redirectUrl: null, orderManagerIps: ['203.0.113.1'] })

  form.choose('upstox')
  await flushPromises()
  expect(form.setup.preview.value).toMatchObject({ hasAccount: false, orderManagerIps: [] })
  expect(service.requests).toHaveLength(3)
})
