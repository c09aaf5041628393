import { logFailure } from '@/shared/answers/failures'

/** Milliseconds. Longer than any request may take: a run that hasn't ended by then is given up. */
const LOST_AFTER = 40_000

/**
 * Runs a task that repeats, unless its last run is still under way. Tells whether it ran and succeeded; a task that
 * answers `false` has failed.
 */
export function oneAtATime(task: () => unknown, label?: string): () => Promise<boolean> {
  let runningSince: number | null = null

  return async () => {
    const now = Date.now()
    if (runningSince !== null && now - runningSince < LOST_AFTER) return false
    runningSince = now
    try {
      return (await task()) !== false
    } catch (error) {
      logFailure(error, label)
      return false
    } finally {
      if (runningSince === now) runningSince = null
    }
  }
}
