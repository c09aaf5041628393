import type { HistoryState, Router } from 'vue-router'
import type { SessionUser } from '@/types/session'

/**
 * Why somebody who was at work here sees the sign-in page. The reason lies in the state of the browser's history entry:
 * an address would show it to whoever comes next.
 */
export const SESSION_ENDED = { departure: 'ended' }

/** Builds that state for a person whose other tab signed out, and who may come back to where this tab was. */
export const signedOutElsewhere = ({ id }: SessionUser, leftPath: string): HistoryState => ({
  departure: 'elsewhere',
  leftPath,
  leftBy: String(id),
})

/**
 * The state after somebody has signed out here. Without it, the sign-in page would keep that of the page whose place it
 * takes in the history, and tell of a former departure.
 */
export const NO_DEPARTURE = { departure: undefined, leftPath: undefined, leftBy: undefined }

const REASONS = new Map<unknown, string>([
  ['ended', 'Your session has ended. Sign in to go on where you were.'],
  ['elsewhere', 'You were signed out in another tab.'],
])

export const departureReason = ({ options }: Router) => REASONS.get(options.history.state.departure)

/** Returns the path where this person was when another tab signed out. Nobody else is led there. */
export function leftBy({ id }: SessionUser, { options }: Router): unknown {
  const { leftBy, leftPath } = options.history.state
  return leftBy === String(id) ? leftPath : undefined
}
