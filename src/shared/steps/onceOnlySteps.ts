/** Called when the present step sends a request that must not happen twice. */
let heard: (() => void) | undefined

/**
 * Takes a step, and calls `hear` if the step sends a request that must not happen twice before its first pause. What it
 * sends later isn't heard, since by then another step may have begun.
 */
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
