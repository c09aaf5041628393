import { hasTimedAccess } from './timedAccess'

/** Sites that people are sent to, and that send them back with their news in the address. */
type Site = 'broker' | 'google'

const LONGEST = 3_600_000
const keyOf = (site: Site) => `orvix_visit_${site}`

/**
 * Anybody can write an address that looks like a return. A note of each visit tells the own ones from those; it lies where
 * every tab finds it, since the site may have opened in another one.
 */
export function noteVisit(site: Site): void {
  try {
    localStorage.setItem(keyOf(site), JSON.stringify({ timestamp: Date.now() }))
  } catch {
    // With a full storage the return comes without a word.
  }
}

/** Whether a return belongs to a visit that began here within the last hour. Each visit has one. */
export function endVisit(site: Site): boolean {
  const isOwn = hasTimedAccess(keyOf(site), LONGEST)
  localStorage.removeItem(keyOf(site))
  return isOwn
}
