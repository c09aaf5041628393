import { Hono } from 'hono'
import type { ConnectBrokerResult } from '@/types/broker'
import { isRecord } from '@/shared/answers/rows'
import type { Call, Env } from '../http/context'
import { notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { returnAddress, standInPage } from '../http/standInPage'
import { createBrokerAccount, hasSession, SESSION, type BrokerAccount } from '../world/brokerAccounts'
import { BROKER_CATALOGUE, brokerNamed, EXPECTED, type Broker } from '../world/brokerCatalogue'
import { allotOrderManager, staticIpsOf } from '../world/orderManagers'
import type { World } from '../world/world'

/** Milliseconds until a new machine for a user's orders is ready. */
const MAKING = 10_000

export const brokerPageFor = ({ id }: BrokerAccount, origin: string) => `${origin}/auth/broker?account=${id}`

/** Whether the broker accepts the user's orders at present, and the address where the access is renewed. */
export function tokenOf(world: World, userId: number, origin: string) {
  const accounts = world.accountsAtBrokersOf(userId)
  const [first] = accounts
  return {
    isValid: accounts.some((account) => hasSession(world, account)),
    validateUrl: first ? brokerPageFor(first, origin) : null,
  }
}

/** The page on which the broker asks whether the bots may trade. */
export const brokerPage = new Hono<Env>()
  .get('/', (context) => {
    const { account = '', mobile_app = '' } = context.req.query()
    const held = context.get('world').brokerAccounts.find(({ id }) => id === Number(account))
    const link = (answer: string) => `/auth/broker/answer?${new URLSearchParams({ account, mobile_app, answer })}`
    return context.html(
      standInPage('Let your bots trade?', brokerNamed(held?.broker ?? null)?.name ?? 'your broker', [
        { text: 'Allow', link: link('yes') },
        { text: 'Refuse', link: link('no') },
      ]),
    )
  })

  .get('/answer', (context) => {
    const { account, mobile_app, answer } = context.req.query()
    const world = context.get('world')
    const held = world.brokerAccounts.find(({ id }) => id === Number(account))
    const isAllowed = answer === 'yes' && held !== undefined
    if (isAllowed) begin(world, held)
    const result: Record<string, string> = isAllowed
      ? { upstox_success: '1' }
      : { upstox_error: 'The broker refused the access.' }
    return context.redirect(returnAddress('dashboard', mobile_app === 'true', result))
  })

/** Begins a session at the broker, during which the bots may trade. */
function begin(world: World, account: BrokerAccount): void {
  account.sessionUntil = world.now() + SESSION
  account.providerId ||= `OB${account.userId}42`
}

function brokerList({ world, user }: Call) {
  const answers = world.surveyAnswers.get(user.id)
  return {
    data: BROKER_CATALOGUE.map((broker) => ({ ...broker, selected: answers?.has(broker.slug) ?? false })),
  }
}

function toggleSelection({ world, user, args }: Call) {
  const slug = brokerNamed(args.text('broker_slug'))?.slug
  if (!slug) throw notFound('Broker')
  const answers = world.surveyAnswers.get(user.id) ?? new Set<string>()
  world.surveyAnswers.set(user.id, answers)
  if (!answers.delete(slug)) answers.add(slug)
  return { success: true }
}

/** The entered values that are texts. */
const textsIn = (value: unknown): Record<string, string> =>
  isRecord(value)
    ? Object.fromEntries(
        Object.entries(value).flatMap(([key, text]) => (typeof text === 'string' ? [[key, text]] : [])),
      )
    : {}

/** The broker's reason to refuse these credentials; undefined accepts them. */
function problemWith(broker: Broker, given: Record<string, string>): string | undefined {
  const wrong = EXPECTED[broker.slug]?.find(({ slot, pattern }) => !pattern.test(given[slot] ?? ''))
  return wrong && `${broker.name}: ${wrong.problem}`
}

function connectBroker({ world, user, args, origin }: Call): ConnectBrokerResult {
  const broker = BROKER_CATALOGUE.find(({ id }) => id === args.number('provider_id'))
  if (!broker?.auth_flow) return { success: false, error: 'This broker can’t be connected yet.' }
  const id = args.number('demate_id')
  const held = world.brokerAccountsOf(user.id).find((account) => account.id === id)
  if (id !== null && !held) throw notFound('Account')

  const { credentials } = args.fields
  const { name, analytics_token, ...slots } = textsIn(credentials)
  const entered = { ...slots, ...textsIn(isRecord(credentials) ? credentials.session_meta : undefined) }
  const isSame = held?.broker === broker.slug && !held.isMock
  // A value that was left blank keeps the stored one, unless the account moves to another broker.
  const stored = isSame
    ? { key: held.key, secret: held.secret, provider_uid: held.providerId, ...held.sessionData }
    : undefined
  const given: Record<string, string> = { ...stored, ...withoutBlanks(entered) }
  const error = problemWith(broker, given)
  if (error) return { success: false, error }

  const account = held ?? createBrokerAccount({ id: world.nextId(), userId: user.id, name: '' })
  if (!held) world.brokerAccounts.push(account)
  const { key = '', secret = '', provider_uid: providerId = '', ...sessionData } = given
  Object.assign(account, {
    name: name || account.name || broker.name,
    broker: broker.slug,
    key,
    secret,
    providerId,
    sessionData,
    analyticsToken: analytics_token || (isSame ? account.analyticsToken : ''),
    isMock: false,
    sessionUntil: isSame ? account.sessionUntil : 0,
  } satisfies Partial<BrokerAccount>)

  if (broker.auth_flow === 'oauth2_code') {
    allotOrderManager(world, user.id)
    return {
      success: true,
      requires_redirect: true,
      redirect_url: brokerPageFor(account, origin),
      demate_id: account.id,
    }
  }
  allotOrderManager(world, user.id, MAKING)
  if (!staticIpsOf(world, user.id).length) {
    const error = `Your ${broker.name} account is saved. Its order manager is being set up: connect again in a moment.`
    return { success: true, provisioning: true, demate_id: account.id, error }
  }
  begin(world, account)
  return { success: true, demate_id: account.id }
}

const withoutBlanks = (values: Record<string, string>) =>
  Object.fromEntries(Object.entries(values).filter(([, text]) => text))

export const broker: Serves<'broker'> = {
  brokerList: { flat: brokerList },
  connectBroker: { flat: connectBroker },
  toggleSelection: { flat: toggleSelection },
}
