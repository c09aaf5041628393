import { tryOnScopeDispose } from '@vueuse/core'
import { logFailure } from './failures'

interface Shown {
  isOf: (records: readonly string[]) => boolean
  load: () => Promise<unknown>
}

/** What the screens that are open show of records, and how each loads it. */
const shown = new Set<Shown>()

export function showsRecords(one: Shown): void {
  shown.add(one)
  tryOnScopeDispose(() => shown.delete(one))
}

/** Loads these wherever they are shown. */
export function showAnew(records: readonly string[]): void {
  const loads = new Set([...shown].filter(({ isOf }) => isOf(records)).map(({ load }) => load))
  for (const load of loads) load().catch(logFailure)
}
