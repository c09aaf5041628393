/**
 * Sessions follow one another in one page: sign-out, another user, an administrator acting as a user. What was asked
 * for in one of them must change nothing in the next.
 */
let session = 0

/** Called by the session store when a session ends or changes hands. */
export function endSession(): void {
  session += 1
}

/** Taken before a request; tells after it whether the same session still runs. */
export function sessionGuard(): () => boolean {
  const own = session
  return () => own === session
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
