import type { BrokerFunds } from '@/types/liveTest'
import type { World } from './world'

export const NO_ACCOUNT = 'No broker account is connected.'

/** What a user has at the broker; nothing without an account there. */
export function fundsOf(world: World, userId: number): BrokerFunds | null {
  if (!world.accountsAtBrokersOf(userId).length) return null
  return { available: 182_450.75, usedMargin: 64_300, totalBalance: 246_750.75, minimumToTrade: 25_000 }
}
