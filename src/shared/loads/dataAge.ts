import { tryOnScopeDispose } from '@vueuse/core'
import { computed, shallowReactive } from 'vue'
import { isSeen, leftAt, returnedAt } from '@/shared/page/pageSight'

/** How old figures are that should move by themselves. */
export interface DataAge {
  /** null while none have come yet. */
  updatedAt: number | null
  /** From then on they are late, and the frame says how old they are. */
  lateAt: number
}

/** Who comes back to the page has this long to wait for what rested meanwhile. */
const CATCH_UP = 15_000

type AgeReader = () => DataAge | null

const readers = shallowReactive(new Set<AgeReader>())

/** For a screen whose figures refresh by themselves: the frame tells their age once refreshes stop succeeding. */
export function tellDataAge(read: AgeReader): void {
  readers.add(read)
  tryOnScopeDispose(() => readers.delete(read))
}

/** What rests while nobody sees the page is not late for that. What was late before stays so. */
function sparingRest(age: DataAge): DataAge {
  if (age.lateAt <= leftAt.value) return age
  return { ...age, lateAt: isSeen.value ? Math.max(age.lateAt, returnedAt.value + CATCH_UP) : Infinity }
}

/** The age of those figures on the screen that are late first. */
export const oldestData = computed<DataAge | null>(() =>
  [...readers]
    .map((read) => read())
    .map((age) => age && sparingRest(age))
    .reduce((oldest, age) => (!oldest || (age && age.lateAt < oldest.lateAt) ? age : oldest), null),
)
