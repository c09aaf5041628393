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
  /** PINs and whatever else a session is made from. */
  sessionData: Record<string, string>
  analyticsToken: string
  isMock: boolean
  /** Until when the broker accepts the session, as epoch ms. */
  sessionUntil: number
}

/** How long a session at a broker lasts. */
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

export const hasSession = (world: World, account: BrokerAccount) => account.sessionUntil > world.now()

/** Where a user's orders come from, once the machine that places them runs. */
export function staticIpsOf(world: World, userId: number): string[] {
  const from = world.orderManagers.get(userId)
  if (from === undefined || from > world.now()) return []
  const place = 10 + (userId % 100) * 2
  return [`203.0.113.${place}`, `203.0.113.${place + 1}`]
}

/** Begins to make the machine that places a user's orders, unless there is one. */
export function allotOrderManager(world: World, userId: number, takes = 0): void {
  if (!world.orderManagers.has(userId)) world.orderManagers.set(userId, world.now() + takes)
}
