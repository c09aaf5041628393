import { useIntervalFn } from '@vueuse/core'
import type { MaybeRefOrGetter, Ref } from 'vue'
import { logFailure } from './failures'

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

/** Repeats a task until the screen goes. A round that takes longer than the period makes the next one wait. */
export function usePolling(task: () => unknown, { every, until, immediate = true }: PollingOptions): Polling {
  let running = false
  async function round(): Promise<void> {
    if (running) return
    running = true
    try {
      await task()
    } catch (error) {
      logFailure(error)
    } finally {
      running = false
      if (until?.()) pause()
    }
  }
  const { pause, resume, isActive } = useIntervalFn(() => void round(), every, { immediate })
  return { start: resume, stop: pause, active: isActive }
}
