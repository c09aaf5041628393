import { tryOnScopeDispose } from '@vueuse/core'
import { computed, shallowReactive } from 'vue'

/** How old figures are that should move by themselves. */
export interface DataAge {
  /** null while none have come yet. */
  updatedAt: number | null
  /** From then on they are late, and the frame says how old they are. */
  lateAt: number
}

type AgeReader = () => DataAge | null

const readers = shallowReactive(new Set<AgeReader>())

/** For a screen whose figures refresh by themselves: the frame tells their age once refreshes stop succeeding. */
export function tellDataAge(read: AgeReader): void {
  readers.add(read)
  tryOnScopeDispose(() => readers.delete(read))
}

/** The age of those figures on the screen that are late first. */
export const oldestData = computed<DataAge | null>(() =>
  [...readers]
    .map((read) => read())
    .reduce((oldest, age) => (!oldest || (age && age.lateAt < oldest.lateAt) ? age : oldest), null),
)
