import { tryOnScopeDispose } from '@vueuse/core'
import { computed, shallowReactive } from 'vue'
import { isSeen, leftAt, returnedAt } from '@/shared/page/pageSight'

/** The age of figures that refresh by themselves. Times are in epoch milliseconds. */
export interface DataAge {
  /** null while no figures have come yet. */
  updatedAt: number | null
  /** From this time on the figures are late, and the frame says how old they are. */
  lateAt: number
}

/** Milliseconds for which figures may still be old after the page is seen again: refreshes rested meanwhile. */
const CATCH_UP = 15_000

type AgeReader = () => DataAge | null

const readers = shallowReactive(new Set<AgeReader>())

/**
 * For a screen whose figures refresh by themselves: once refreshes stop succeeding, the frame tells the figures' age.
 */
export function tellDataAge(read: AgeReader): void {
  readers.add(read)
  tryOnScopeDispose(() => readers.delete(read))
}

/** Refreshes rest while nobody sees the page, which makes no figures late. Those that were late before stay so. */
function sparingRest(age: DataAge): DataAge {
  if (age.lateAt <= leftAt.value) return age
  return { ...age, lateAt: isSeen.value ? Math.max(age.lateAt, returnedAt.value + CATCH_UP) : Infinity }
}

/** The age of those figures on the screen that are late first. */
export const oldestData = computed<DataAge | null>(() => {
  let oldest: DataAge | null = null
  for (const read of readers) {
    const told = read()
    const age = told && sparingRest(told)
    if (age && (!oldest || age.lateAt < oldest.lateAt)) oldest = age
  }
  return oldest
})
