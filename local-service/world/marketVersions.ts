import { isoText } from './calendar'
import { chance } from './random'

const SECOND = 1000
/** Milliseconds between two fetches of the market's data. */
export const GRID = 5 * SECOND

/** The name of the market data that were fetched at this moment. */
export function versionAt(at: number): string {
  const digits = isoText(at).slice(0, 19).replace(/\D/g, '')
  return `mv-${digits}-${Math.floor(chance(at / SECOND) * 0xffffff)
    .toString(16)
    .padStart(6, '0')}`
}

/** The name of the latest market data at this moment. */
export const latestVersionAt = (at: number) => versionAt(Math.floor(at / GRID) * GRID)
