import type { BrokerFunds } from '@/types/liveTest'
import type { World } from './world'

export const NO_ACCOUNT = 'No broker account is connected.'

/** The user's funds at the broker; null without a broker account. */
export function fundsOf(world: World, userId: number): BrokerFunds | null {
  if (!world.accountsAtBrokersOf(userId).length) return null
  return { available: 182_450.75, usedMargin: 64_300, totalBalance: 246_750.75, minimumToTrade: 25_000 }
}
