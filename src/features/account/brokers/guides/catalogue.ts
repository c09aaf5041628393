import { BROKERS, type BrokerSlug } from '@/shared/catalogues/brokers'
import { aliceBlue } from './aliceBlue'
import { angelOne } from './angelOne'
import { dhan } from './dhan'
import type { GuideText } from './guide'
import { kotak } from './kotak'
import { upstox } from './upstox'
import { zerodha } from './zerodha'

const TEXTS: Record<BrokerSlug, GuideText> = {
  upstox,
  zerodha,
  angel_one: angelOne,
  dhan,
  kotak,
  alice_blue: aliceBlue,
}

export type BrokerGuide = GuideText & (typeof BROKERS)[number]

export const BROKER_GUIDES: readonly BrokerGuide[] = BROKERS.map((broker) => ({ ...broker, ...TEXTS[broker.slug] }))

export const NOT_INTEGRATED = ['5paisa', 'Fyers', 'IIFL Securities', 'Motilal Oswal']

/** The guide of a broker, or the first guide for a broker that has none. */
export function guideFor(slug?: string | null): BrokerGuide {
  const [first] = BROKERS
  return BROKER_GUIDES.find((guide) => guide.slug === slug) ?? { ...first, ...TEXTS[first.slug] }
}
