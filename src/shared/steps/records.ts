import { effectScope, shallowReactive, watch } from 'vue'
import { keepWriting, keptWriting } from '@/shared/forms/keptDrafts'
import { onSessionEnd } from '@/shared/loads/sessionGuard'
import { hasSucceeded, type AwaitedLoad } from './reloads'

/** Holds a record from the press of a step until the step's result is shown. */
interface Hold {
  /** The name of the step that took the record. */
  step: string
  isRunning: boolean
  /** The step changes nothing, so that it may be broken off. Some begin by themselves when a screen opens. */
  reads: boolean
  /** The step's request got no answer: the service may have carried it out all the same. */
  isUnsure: boolean
  /** No load settles the unknown outcome: the next step on the record asks first. */
  asks: boolean
  /** Loads that have to succeed before the record is free. */
  loads: readonly AwaitedLoad[]
  /** Whether the loads take so long that the record no longer waits for them. */
  isLate: boolean
  /** Whether the hold outlives a reload of the page while the outcome is unknown, as where money moves. */
  lasts: boolean
}

/** A free record takes a step, a busy one none, and a stale one only loads at the next press. */
type RecordState = 'free' | 'busy' | 'stale'

/** The key under which unknown outcomes are kept among the drafts. */
const KEPT = 'unsure steps'
/** Milliseconds for which a record waits for a load. */
const PATIENCE = 15_000
const NEW: Hold = {
  step: '',
  isRunning: false,
  reads: false,
  isUnsure: false,
  asks: false,
  loads: [],
  isLate: false,
  lasts: false,
}

/** The holds, by the record's name. They outlive the dialog or screen that took the step, and end with the session. */
const holds = shallowReactive(new Map<string, Hold>())

onSessionEnd(() => holds.clear())

/** Drops the entries of free records: an entry keeps alive all that the record's screen had loaded. */
effectScope(true).run(() => watch(() => [...holds.keys()].filter((record) => stateOf(record) === 'free'), release))

const isTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((text) => typeof text === 'string')

/**
 * Records whose unknown outcome was kept through a reload. They lie among the user's drafts, which nobody else sees.
 */
function lasting(): string[] {
  const { records } = keptWriting(KEPT)
  return isTexts(records) ? records : []
}

/** Writes down which of these records have to outlive the page. */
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
  holds.get(record) ?? (lasting().includes(record) ? { ...NEW, isUnsure: true, asks: true, lasts: true } : undefined)

/** Whether a step that may change something has been begun, and its outcome isn't known yet. */
export const isAnyStepRunning = () => [...holds.values()].some(({ isRunning, reads }) => isRunning && !reads)

/** The name under which a step takes all records of a kind: "trade 7" is also taken while "trade all" is. */
const allOf = (record: string) => `${record.slice(0, record.lastIndexOf(' '))} all`

export function stateOf(record: string): RecordState {
  const hold = holdOn(record)
  if (hold?.isRunning || holds.get(allOf(record))?.isRunning) return 'busy'
  if (!hold) return 'free'
  if (isShown(hold)) return 'free'
  return !hold.isLate && hold.loads.some(({ reload }) => reload.running > 0) ? 'busy' : 'stale'
}

/**
 * Whether the step's result can be seen. Loads of a screen that has gone don't count, since its successor loads
 * everything anew; but an unknown outcome is only settled by a load that has succeeded.
 */
function isShown({ loads, isUnsure }: Hold): boolean {
  return loads.every((load) => load.reload.isGone || hasSucceeded(load)) && (!isUnsure || loads.some(hasSucceeded))
}

export function hold(records: readonly string[], change: Partial<Hold>): void {
  for (const record of records) holds.set(record, { ...NEW, ...holdOn(record), ...change })
  keep(records)
}

export function release(records: readonly string[]): void {
  for (const record of records) holds.delete(record)
  keep(records)
}

/** Ends a step. Records stay taken only while their result is missing or their outcome unknown. */
export function rest(records: readonly string[]): void {
  const taken = records.filter((record) => holds.has(record))
  hold(taken, { isRunning: false })
  release(taken.filter((record) => stateOf(record) === 'free'))
}

/** Holds the records until these loads have succeeded, but no longer than `PATIENCE` for loads that hang. */
export function holdUntilShown(records: readonly string[], loads: readonly AwaitedLoad[]): void {
  if (!loads.length) return release(records)
  hold(records, { isUnsure: false, asks: false, isLate: false, loads })
  const areAwaited = (record: string) => holds.get(record)?.loads === loads
  setTimeout(() => hold(records.filter(areAwaited), { isLate: true }), PATIENCE)
}

/** Waits for a load, at most for `PATIENCE`. Tells whether it succeeded in time. */
export async function inTime(load: unknown): Promise<boolean> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<false>((resolve) => (timer = setTimeout(resolve, PATIENCE, false)))
  try {
    return (await Promise.race([load, late])) !== false
  } finally {
    clearTimeout(timer)
  }
}
