let heard: (() => void) | undefined

/** Takes a step, and hears at once when it sends what must not happen twice. */
export function hearingOnceOnly<T>(step: () => T, hear: () => void): T {
  const outer = heard
  heard = hear
  try {
    return step()
  } finally {
    heard = outer
  }
}

/** Told before such a request leaves. */
export const tellOnceOnly = (): void => heard?.()
