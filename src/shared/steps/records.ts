import { effectScope, shallowReactive, watch } from 'vue'
import { keepWriting, keptWriting } from '@/shared/forms/keptDrafts'
import { onSessionEnd } from '@/shared/loads/sessionGuard'
import type { AwaitedLoad } from './reloads'

/** What a step leaves on the record that it acts on, until what it changed is shown. */
interface Hold {
  /** The step that took it. */
  step: string
  isRunning: boolean
  /** Its request got no answer: it may have been carried out all the same. */
  isUnsure: boolean
  /** What has to load anew before the record is free. */
  loads: readonly AwaitedLoad[]
  /** These took so long that they hold nothing up any more. */
  isLate: boolean
  /** Money moves: until its outcome is known, it outlives a reload of the page. */
  lasts: boolean
}

/** What a press may do: act, wait, or only load what is shown anew. */
type RecordState = 'free' | 'busy' | 'stale'

const KEPT = 'unsure steps'
const PATIENCE = 15_000
const NEW: Hold = { step: '', isRunning: false, isUnsure: false, loads: [], isLate: false, lasts: false }

/** By record, for all steps on it: they outlive the dialog or screen that took the step, and end with the session. */
const holds = shallowReactive(new Map<string, Hold>())

onSessionEnd(() => holds.clear())

/** A record that is free again needs no entry, which would keep all that its screen had loaded. */
effectScope(true).run(() => watch(() => [...holds.keys()].filter((record) => stateOf(record) === 'free'), release))

const isTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((text) => typeof text === 'string')

/** Kept with what the person has written, for as long and as safely. */
function lasting(): string[] {
  const { records } = keptWriting(KEPT)
  return isTexts(records) ? records : []
}

/** Keeps of these what has to outlive the page, and no more. */
function keep(records: readonly string[]): void {
  const kept = lasting()
  const isLasting = (record: string) => {
    const { lasts, isUnsure, isRunning } = holds.get(record) ?? NEW
    return lasts && (isUnsure || isRunning)
  }
  const all = [...kept.filter((record) => !records.includes(record)), ...records.filter(isLasting)]
  if (all.join() !== kept.join()) keepWriting(KEPT, all.length ? { records: all } : {})
}

export const holdOn = (record: string): Readonly<Hold> | undefined =>
  holds.get(record) ?? (lasting().includes(record) ? { ...NEW, isUnsure: true, lasts: true } : undefined)

/** While a step on all of a kind runs, as on "trade all", it takes each of them. */
const allOf = (record: string) => `${record.slice(0, record.lastIndexOf(' '))} all`

export function stateOf(record: string): RecordState {
  const hold = holdOn(record)
  if (hold?.isRunning || holds.get(allOf(record))?.isRunning) return 'busy'
  if (!hold) return 'free'
  if (isShown(hold)) return 'free'
  return !hold.isLate && hold.loads.some(({ reload }) => reload.running > 0) ? 'busy' : 'stale'
}

/** A screen that has gone tells nothing of an unknown outcome; its successor loads everything anew. */
function isShown({ loads, isUnsure }: Hold): boolean {
  const isFresh = ({ reload, before }: AwaitedLoad) => reload.successes > before
  return loads.every((load) => load.reload.isGone || isFresh(load)) && (!isUnsure || loads.some(isFresh))
}

export function hold(records: readonly string[], change: Partial<Hold>): void {
  for (const record of records) holds.set(record, { ...NEW, ...holdOn(record), ...change })
  keep(records)
}

export function release(records: readonly string[]): void {
  for (const record of records) holds.delete(record)
  keep(records)
}

/** The step is over. The records stay taken only for what is still open of it. */
export function rest(records: readonly string[]): void {
  const taken = records.filter((record) => holds.has(record))
  hold(taken, { isRunning: false })
  release(taken.filter((record) => stateOf(record) === 'free'))
}

/** The records stay taken until these have loaded; those that hang take them only so long. */
export function holdUntilShown(records: readonly string[], loads: readonly AwaitedLoad[]): void {
  if (!loads.length) return release(records)
  hold(records, { isUnsure: false, isLate: false, loads })
  const areAwaited = (record: string) => holds.get(record)?.loads === loads
  setTimeout(() => hold(records.filter(areAwaited), { isLate: true }), PATIENCE)
}

/** Waits for a load, but not for ever. Tells whether it succeeded in time. */
export async function inTime(load: unknown): Promise<boolean> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<false>((resolve) => (timer = setTimeout(resolve, PATIENCE, false)))
  try {
    return (await Promise.race([load, late])) !== false
  } finally {
    clearTimeout(timer)
  }
}
