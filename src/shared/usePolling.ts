import { useIntervalFn } from '@vueuse/core'
import type { MaybeRefOrGetter, Ref } from 'vue'
import { oneAtATime } from './oneAtATime'

interface PollingOptions {
  /** Milliseconds between two rounds. */
  every: MaybeRefOrGetter<number>
  /** Checked after each round; polling stops once it holds. */
  until?: () => boolean
  /** Start by itself; the first round comes after the first period. */
  immediate?: boolean
}

interface Polling {
  start: () => void
  stop: () => void
  active: Readonly<Ref<boolean>>
}

/**
 * Repeats a task until the screen goes. A round that takes longer than the period makes the next one wait, but one that
 * never ends doesn't stop the polling.
 */
export function usePolling(task: () => unknown, { every, until, immediate = true }: PollingOptions): Polling {
  const round = oneAtATime(async () => {
    try {
      return await task()
    } finally {
      if (until?.()) pause()
    }
  })
  const { pause, resume, isActive } = useIntervalFn(() => void round(), every, { immediate })
  return { start: resume, stop: pause, active: isActive }
}
