import { tryOnScopeDispose } from '@vueuse/core'
import { logFailure } from '@/shared/answers/failures'

type Load = () => Promise<unknown>

/** How each open screen loads what it shows of records, by their names. */
const shown = new Map<() => readonly string[], Load>()

/**
 * A step that was begun on another screen, or in a dialog that has closed since, loads what it has changed here. They go by
 * the record, as "trade 7", or by all of a kind, as "trade". `useAction` tells it of what it `shows`: a screen says it
 * itself only where all its steps on them are taken in dialogs that are made as they open.
 */
export function showsRecords(names: () => readonly string[], load: Load): void {
  shown.set(names, load)
  tryOnScopeDispose(() => shown.delete(names))
}

const kindOf = (record: string) => record.slice(0, record.lastIndexOf(' '))

/** Loads these wherever they are shown. */
export function showAnew(records: readonly string[]): void {
  const wanted = new Set(records.flatMap((record) => [record, kindOf(record)]))
  const loads = [...shown].filter(([names]) => names().some((name) => wanted.has(name))).map(([, load]) => load)
  for (const load of new Set(loads)) load().catch(logFailure)
}
