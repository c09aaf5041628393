/**
 * A number from 0 up to 1 that depends only on the keys. It doesn't matter how often or in which order anything in the
 * world is asked for: a seed and a clock always give the same figures.
 */
export function chance(...keys: number[]): number {
  let hash = 0x811c9dc5
  for (const key of keys) {
    hash = Math.imul(hash ^ (key | 0), 0x01000193)
    hash = Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d)
  }
  hash = Math.imul(hash ^ (hash >>> 12), 0x297a2d39)
  return ((hash ^ (hash >>> 15)) >>> 0) / 0x1_0000_0000
}

export const between = (share: number, low: number, high: number) => low + share * (high - low)

export function pick<Item>(share: number, items: readonly Item[]): Item {
  return turn(Math.floor(share * items.length), items)
}

/** The item for a place; after the last item the first one comes again. */
export function turn<Item>(place: number, items: readonly Item[]): Item {
  const item = items[place % items.length]
  if (item === undefined) throw new Error('Nothing to pick from')
  return item
}

export const money = (amount: number) => Math.round(amount * 100) / 100
