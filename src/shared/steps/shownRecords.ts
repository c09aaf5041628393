import { tryOnScopeDispose } from '@vueuse/core'
import { logFailure } from '@/shared/answers/failures'

type Load = () => Promise<unknown>

/** The loads of all open screens, by the names of the records that they show. */
const shown = new Map<() => readonly string[], Load>()

/**
 * Tells that this screen shows records, by the name of one, as "trade 7", or of their kind, as "trade". A step on them
 * that was begun on another screen, or in a dialog that has closed since, then loads them here. `useAction` calls this
 * for its `shows`: a screen calls it itself only where all its steps on the records are taken in dialogs, which are
 * made as they open.
 */
export function showsRecords(names: () => readonly string[], load: Load): void {
  shown.set(names, load)
  tryOnScopeDispose(() => shown.delete(names))
}

const kindOf = (record: string) => record.slice(0, record.lastIndexOf(' '))

/** Loads these records on every screen that shows them. */
export function showAnew(records: readonly string[]): void {
  const wanted = new Set(records.flatMap((record) => [record, kindOf(record)]))
  const loads = [...shown].filter(([names]) => names().some((name) => wanted.has(name))).map(([, load]) => load)
  for (const load of new Set(loads)) load().catch(logFailure)
}
