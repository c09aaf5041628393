/** What a market's card says beside its name. */
const CARDS: Partial<Record<string, { badge: string; description: string }>> = {
  nifty_50: { badge: 'N50', description: 'Weekly expiry · High liquidity' },
  bank_nifty: { badge: 'BN', description: 'High volatility · Intraday' },
  sensex: { badge: 'SX', description: 'BSE weekly · One account' },
  nifty_fin_service: { badge: 'NFS', description: 'Weekly expiry · Financials' },
  nifty_mid_select: { badge: 'NMS', description: 'Midcap index · Weekly' },
}

export function marketCardInfo(key: string, name?: string) {
  const card = CARDS[key] ?? { badge: key.slice(0, 3).padStart(3, '0'), description: '' }
  return { key, name: name || key, ...card }
}

/** The first market chosen is the primary one; one that is chosen again goes to the end. */
export function withMarket<Key>(chosen: readonly Key[], key: Key, on: boolean): Key[] {
  if (on) return chosen.includes(key) ? [...chosen] : [...chosen, key]
  return chosen.filter((held) => held !== key)
}
