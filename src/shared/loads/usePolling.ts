import { readonly, ref, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import { isSeen } from '@/shared/page/pageSight'
import { oneAtATime } from './oneAtATime'

interface PollingOptions {
  /** Milliseconds between two rounds; 0 = none for now. */
  every: MaybeRefOrGetter<number>
  /** Checked after each round; polling stops once it holds. */
  until?: () => boolean
  /** Start by itself; the first round comes after the first period. */
  immediate?: boolean
  /** Go on while nobody sees the page, as for a task whose end a notice tells. */
  unseen?: boolean
}

interface Polling {
  start: () => void
  stop: () => void
  active: Readonly<Ref<boolean>>
}

/**
 * Repeats a task until the screen goes. Polling rests while nobody sees the page; when the page is seen again, a round
 * begins at once. A round that takes longer than the period makes the next one wait, but a round that never ends
 * doesn't stop the polling.
 */
export function usePolling(
  task: () => unknown,
  { every, until, immediate = true, unseen = false }: PollingOptions,
): Polling {
  const active = ref(immediate)
  const round = oneAtATime(async () => {
    try {
      return await task()
    } finally {
      if (until?.()) active.value = false
    }
  })

  watch(
    [() => (active.value ? toValue(every) : 0), () => unseen || isSeen.value] as const,
    ([period, isAwake], [, wasAwake], onCleanup) => {
      if (period <= 0 || !isAwake) return
      if (wasAwake === false) void round()
      const timer = setInterval(() => void round(), period)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true, flush: 'sync' },
  )

  return { start: () => (active.value = true), stop: () => (active.value = false), active: readonly(active) }
}
