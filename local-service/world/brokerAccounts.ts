import type { World } from './world'

export interface BrokerAccount {
  id: number
  userId: number
  name: string
  /** The broker's slug. */
  broker: string
  key: string
  secret: string
  providerId: string
  /** PINs and other values from which a session is made. */
  sessionData: Record<string, string>
  analyticsToken: string
  isMock: boolean
  /** Until when the broker accepts the session, as epoch ms. */
  sessionUntil: number
}

/** Milliseconds that a session at a broker lasts. */
export const SESSION = 24 * 60 * 60_000

export const createBrokerAccount = (
  given: Pick<BrokerAccount, 'id' | 'userId' | 'name'> & Partial<BrokerAccount>,
): BrokerAccount => ({
  broker: 'upstox',
  key: '',
  secret: '',
  providerId: '',
  sessionData: {},
  analyticsToken: '',
  isMock: false,
  sessionUntil: 0,
  ...given,
})

/** Opens a paper account for a new user, so that bots can trade on paper without a broker. */
export function openPaperAccount(world: World, userId: number): BrokerAccount {
  const terms = { name: 'Paper account', broker: 'unknown', isMock: true }
  const account = createBrokerAccount({ id: world.nextId(), userId, ...terms })
  world.brokerAccounts.push(account)
  return account
}

export const hasSession = (world: World, account: BrokerAccount) => account.sessionUntil > world.now()
