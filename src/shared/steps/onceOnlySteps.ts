/** Called when the present step sends a request that must not happen twice. */
let heard: (() => void) | undefined

/** Takes a step, and calls `hear` as soon as the step sends a request that must not happen twice. */
export function hearingOnceOnly<T>(step: () => T, hear: () => void): T {
  const outer = heard
  heard = hear
  try {
    return step()
  } finally {
    heard = outer
  }
}

/** Called by the service's clients before a request leaves that must not happen twice. */
export const tellOnceOnly = (): void => heard?.()
