import { tryOnScopeDispose } from '@vueuse/core'

/**
 * Counts the sessions of this page: after a sign-out another user may sign in, and an administrator may act as a user.
 * An answer that was asked for in one session must change nothing in the next.
 */
let session = 0
const forgetters = new Set<() => void>()

/** Called by the session store when a session ends or changes hands. */
export function endSession(): void {
  session += 1
  for (const forget of forgetters) forget()
}

/** Call this before a request, and what it returns after the answer: it tells whether the same session still runs. */
export function sessionGuard(): () => boolean {
  const own = session
  return () => own === session
}

/** Calls `forget` when the session ends, for as long as the screen is there: it may hold a person's data. */
export function onSessionEnd(forget: () => void): void {
  forgetters.add(forget)
  tryOnScopeDispose(() => forgetters.delete(forget))
}

/** Like `sessionGuard`, for one kind of request: the guard also fails once a newer request of that kind has begun. */
export function newestOnly(): () => () => boolean {
  let newest = 0
  return () => {
    const own = ++newest
    const sameSession = sessionGuard()
    return () => own === newest && sameSession()
  }
}
