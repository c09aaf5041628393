import { isNativeApp } from '@/shared/page/nativeApp'
import { hasTimedAccess } from './timedAccess'

/** Sites to which people are sent, and which send them back with the outcome in the address. */
type Site = 'broker' | 'google'

const LONGEST = 3_600_000
const keyOf = (site: Site) => `orvix_visit_${site}`
/**
 * All tabs share the note of a broker, who may send people back to another one. Google leads them back in their own tab,
 * unless the phone app has sent them.
 */
const placeOf = (site: Site) => (site === 'google' && !isNativeApp() ? 'sessionStorage' : 'localStorage')

/**
 * Notes that somebody is sent to a site. Anybody can write an address that looks like a return from there: only the
 * note tells a true return from it.
 */
export function noteVisit(site: Site): void {
  try {
    window[placeOf(site)].setItem(keyOf(site), JSON.stringify({ timestamp: Date.now() }))
  } catch {
    // Without room for the note, the return is not believed, and no notice tells of it.
  }
}

/**
 * Tells whether a return belongs to a visit that began in this browser within the last hour. Each visit has one return.
 */
export function endVisit(site: Site): boolean {
  const isOwn = hasTimedAccess(keyOf(site), LONGEST, Date.now(), placeOf(site))
  window[placeOf(site)].removeItem(keyOf(site))
  return isOwn
}
