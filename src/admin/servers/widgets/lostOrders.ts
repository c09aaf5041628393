import { MAKING } from '@/shared/making'
import { onSessionEnd } from '@/shared/sessionGuard'

/**
 * An order without an answer may still be carried out after the list has loaded: the next one is asked about, also of who
 * has left the screen meanwhile. Made once for each kind of machine.
 */
export function lostOrders() {
  let isAny = false
  const forget = () => void (isAny = false)
  onSessionEnd(forget)
  return { ask: () => (isAny ? MAKING.again : ''), unanswered: () => void (isAny = true), forget }
}
