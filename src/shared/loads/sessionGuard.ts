import { tryOnScopeDispose } from '@vueuse/core'

/**
 * Sessions follow one another in one page: sign-out, another user, an administrator acting as a user. What was asked
 * for in one of them must change nothing in the next.
 */
let session = 0
const forgetters = new Set<() => void>()

/** Called by the session store when a session ends or changes hands. */
export function endSession(): void {
  session += 1
  for (const forget of forgetters) forget()
}

/** Taken before a request; tells after it whether the same session still runs. */
export function sessionGuard(): () => boolean {
  const own = session
  return () => own === session
}

/** For what a screen holds of a person: forgotten at once when the session ends, for as long as the screen is there. */
export function onSessionEnd(forget: () => void): void {
  forgetters.add(forget)
  tryOnScopeDispose(() => forgetters.delete(forget))
}

/** `sessionGuard` for one kind of request: it also fails once a newer request of that kind has begun. */
export function newestOnly(): () => () => boolean {
  let newest = 0
  return () => {
    const own = ++newest
    const sameSession = sessionGuard()
    return () => own === newest && sameSession()
  }
}
