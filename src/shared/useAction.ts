import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref, shallowRef, type ComputedRef, type ShallowRef } from 'vue'
import { confirmAction, type Question } from './confirmAction'
import { accepted, apiErrorMessage, failureStatus, hasUnknownOutcome, logFailure } from './failures'
import { notify } from './notify'
import { sessionGuard } from './sessionGuard'
import { isRecord } from './storedJson'

export interface ActionOptions<Args extends unknown[], Answer> {
  /** Asked first; the action runs only after a yes. */
  ask?: string | Question | ((...args: Args) => string | Question)
  /** The notice after success; an empty text shows none. */
  done?: string | ((answer: Answer, ...args: Args) => string)
  /** Shown when a failure brings no text of its own; as a function, the text of any failure. */
  failed?: string | ((error: unknown, ...args: Args) => string)
  /** Put before the failure in the log. */
  label?: string
  /** Which failures the screen shows itself, from `failure`, as inside a dialog. The others are told by a notice. */
  inPlace?: boolean | ((error: unknown) => boolean)
  /** Milliseconds that the notice of success stays. */
  timeout?: number
  /** Follows a success while the screen is still there. */
  then?: (answer: Answer, ...args: Args) => unknown
  /** Follows whatever the service answered, a refusal too, but no failed request. It comes after `then`. */
  answered?: (...args: Args) => unknown
  /**
   * Required of an action that moves money or changes trading: loads what it changes, and tells `false` when that
   * failed. A request without an answer may have been carried out all the same. The user is told so, and the action
   * can't run again before this load has succeeded: until then, running it only loads.
   */
  recheck?: () => Promise<unknown>
}

interface ActionFailure {
  text: string
  error: unknown
}

interface Action<Args extends unknown[]> {
  run: (...args: Args) => Promise<boolean>
  busy: ComputedRef<boolean>
  /** Whether the action runs for this row, named by itself or by its id. */
  isBusy: (row: unknown) => boolean
  /** What became of the last run, until the next one or until the screen empties it. */
  failure: ShallowRef<ActionFailure | null>
}

export const UNKNOWN_OUTCOME =
  'The service did not answer, so this may have been done all the same. Check before you try again.'
const STILL_UNKNOWN = 'It is still unknown whether this was done: what it changes could not be loaded. Try again.'
const KNOWN_AGAIN = 'What is shown is up to date again. Check whether this is still to be done.'

/** Rows are told apart by id, so a row stays busy when its list is refreshed meanwhile. */
export const idOf = (row: unknown) => String((isRecord(row) ? row.id : row) ?? '')

/**
 * What a click does: question, request, notice, what follows. The first argument is the row it acts on; one row's
 * action never runs twice at once. Tells whether it succeeded.
 *
 *     const { run: close } = useAction(closeTrade, {
 *       ask: ({ name }) => `Close ${name}?`,
 *       done: 'Trade closed',
 *       then: () => loadTrades(),
 *       recheck: () => loadTrades(),
 *     })
 */
export function useAction<Args extends unknown[], Answer>(
  action: (...args: Args) => Promise<Answer>,
  { ask, done, failed, label, inPlace = false, timeout, then, answered, recheck }: ActionOptions<Args, Answer> = {},
): Action<Args> {
  const running = ref(new Set<string>())
  const failure = shallowRef<ActionFailure | null>(null)
  /** A request got no answer, and what it may have changed has not been loaded since. */
  let isUnsure = false
  let gone = false
  tryOnScopeDispose(() => (gone = true))

  async function agreed(args: Args): Promise<boolean> {
    const question = typeof ask === 'function' ? ask(...args) : ask
    if (!question) return true
    return confirmAction(typeof question === 'string' ? { message: question } : question)
  }

  async function request(args: Args): Promise<{ answer: Answer } | { error: unknown }> {
    try {
      return { answer: accepted(await action(...args)) }
    } catch (error) {
      logFailure(error, label)
      return { error }
    }
  }

  function conclude(answer: Answer, args: Args): void {
    const notice = typeof done === 'function' ? done(answer, ...args) : done
    if (notice) notify('positive', notice, ...(timeout === undefined ? [] : [{ timeout }]))
    if (gone) return
    then?.(answer, ...args)
    answered?.(...args)
  }

  function tell(type: 'negative' | 'warning', text: string, error: unknown): void {
    failure.value = { text, error }
    const isShown = !gone && (typeof inPlace === 'function' ? inPlace(error) : inPlace)
    if (!isShown) notify(type, text)
  }

  async function fail(error: unknown, args: Args): Promise<void> {
    if (recheck && hasUnknownOutcome(error)) {
      isUnsure = true
      tell('warning', UNKNOWN_OUTCOME, error)
      if (!gone) isUnsure = !(await isRechecked())
      return
    }
    tell('negative', typeof failed === 'function' ? failed(error, ...args) : apiErrorMessage(error, failed), error)
    if (!gone && failureStatus(error) === 200) answered?.(...args)
  }

  async function isRechecked(): Promise<boolean> {
    try {
      return (await recheck?.()) !== false
    } catch (error) {
      logFailure(error)
      return false
    }
  }

  async function clearUp(): Promise<void> {
    isUnsure = !(await isRechecked())
    tell('warning', isUnsure ? STILL_UNKNOWN : KNOWN_AGAIN, failure.value?.error)
  }

  async function run(...args: Args): Promise<boolean> {
    const row = idOf(args[0])
    if (running.value.has(row)) return false
    const sameSession = sessionGuard()
    running.value.add(row)
    try {
      if (isUnsure) {
        await clearUp()
        return false
      }
      if (!(await agreed(args)) || gone || !sameSession()) return false
      failure.value = null
      const result = await request(args)
      if (!sameSession()) return false
      if ('error' in result) {
        await fail(result.error, args)
        return false
      }
      conclude(result.answer, args)
      return true
    } finally {
      running.value.delete(row)
    }
  }

  return { run, busy: computed(() => running.value.size > 0), isBusy: (row) => running.value.has(idOf(row)), failure }
}
