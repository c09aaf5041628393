import { isoText } from './calendar'
import { chance } from './random'

const SECOND = 1000
/** The market's data arrive this often. */
export const GRID = 5 * SECOND

/** Names the market's data that arrived at this moment. */
export function versionAt(at: number): string {
  const digits = isoText(at).slice(0, 19).replace(/\D/g, '')
  return `mv-${digits}-${Math.floor(chance(at / SECOND) * 0xffffff)
    .toString(16)
    .padStart(6, '0')}`
}

/** The data that were the latest at this moment. */
export const latestVersionAt = (at: number) => versionAt(Math.floor(at / GRID) * GRID)
