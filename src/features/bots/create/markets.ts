import { isMarketKey, MARKET_INDICES } from '@/shared/catalogues/markets'

/** Returns the texts of a market's card. A market that the client doesn't know is named by its key. */
export function marketCardInfo(key: string, name?: string) {
  const { shortName: badge, about: description } = isMarketKey(key)
    ? MARKET_INDICES[key]
    : { shortName: key.slice(0, 3).padStart(3, '0'), about: '' }
  return { key, name: name || key, badge, description }
}

/**
 * Adds a market to the chosen ones, or takes it off. The first is the primary market, so one that is chosen again goes
 * to the end.
 */
export function withMarket<Key>(chosen: readonly Key[], key: Key, on: boolean): Key[] {
  if (on) return chosen.includes(key) ? [...chosen] : [...chosen, key]
  return chosen.filter((held) => held !== key)
}
