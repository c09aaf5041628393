import { tryOnScopeDispose } from '@vueuse/core'
import {
  computed,
  getCurrentInstance,
  shallowReactive,
  shallowRef,
  type ComputedRef,
  type Ref,
  type ShallowRef,
} from 'vue'
import {
  ServiceFailure,
  accepted,
  apiErrorMessage,
  failureStatus,
  hasUnknownOutcome,
  logFailure,
} from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { readFirst } from '@/shared/forms/changes'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { confirmAction, type Question } from './confirmAction'
import { tellStepUndone } from './endedSession'
import { lastClick } from './lastClick'
import { notify } from './notify'
import { hearingOnceOnly } from './onceOnlySteps'
import { hold, holdOn, holdUntilShown, inTime, release, rest, stateOf } from './records'
import { hasSucceeded, loadAgain, loadsBegunIn, outcomeOf, type BegunLoads } from './reloads'
import { showAnew, showsRecords } from './shownRecords'
import { withReason } from './unanswered'

/** A text alone is shown as a success; a list holds the arguments of `notify`. */
type Notice = string | Readonly<Parameters<typeof notify>>

export interface ActionOptions<Args extends unknown[], Answer> {
  /**
   * The question before the action; only a yes lets it run. A function may first read the record from the service, so
   * that the question tells of its present state: if reading fails, the step has failed.
   */
  ask?: string | Question | ((...args: Args) => string | Question | Promise<string | Question>)
  /** The notice after a success, wherever the user is by then. An empty text shows none. */
  done?: Notice | ((answer: Answer, ...args: Args) => Notice)
  /** Takes the place of `done` for users who have left the screen that would show them the result. */
  away?: (answer: Answer, ...args: Args) => Notice
  /** The notice for users who have left after the press, but before the request: it is not sent then. */
  left?: string
  /**
   * The notice of a failure that brings no text of its own. A function, as `always` makes one, gives the text of every
   * failure.
   */
  failed?: string | ((error: unknown, ...args: Args) => string)
  /** Stands before the failure in the log. */
  label?: string
  /** Failures that the screen shows itself, from `failure`, as inside a dialog. All others appear as notices. */
  inPlace?: boolean | ((error: unknown) => boolean)
  /** How many milliseconds the notice of success stays. */
  timeout?: number
  /**
   * Loads anew what the screen shows of the records that the step changes, and answers `false` when that failed. This
   * follows a success, a refusal (somebody else may have taken the same step before), a request without an answer, and
   * a step whose screen was left before its end. Until the load has succeeded, the record takes no further step; only
   * after a refusal is it free at once.
   */
  shows?: () => Promise<boolean>
  /**
   * Whether the form's dialog is open, for a form that would only do the same again, as one that credits an amount. The
   * dialog closes after a success and after a request without an answer: the records that `shows` loads tell the
   * outcome.
   */
  closes?: Ref<boolean>
  /**
   * Runs after a success while the screen is still there. Loads that begin in here before its first pause are waited
   * for, too.
   */
  then?: (answer: Answer, ...args: Args) => unknown
  /** Runs after every answer of the service, also a refusal, but not after a failed request. Comes after `then`. */
  answered?: (...args: Args) => unknown
  /**
   * Runs in place of `shows` after a request without an answer, and settles what became of it: once this has loaded,
   * the next try is taken for a new step. For a request that must not happen twice, only name a load that leaves no
   * doubt, as where a payout then reads "withdrawn". It may be the one of `shows`.
   */
  recheck?: () => Promise<boolean>
  /** For a step that changes nothing. `each` follows every press; `newest` only the last one, as where a form opens. */
  reads?: 'each' | 'newest'
  /**
   * For a step that has the same result when it is taken twice, as a form that sets what it shows: another try asks no
   * question. Requests that must not happen twice are asked about all the same.
   */
  repeatable?: boolean
  /**
   * The kind of record that the first argument is, as "trade", so that steps on it elsewhere know of this one. A
   * function gives the record's whole name, as "trade 7", where the first argument isn't that record.
   */
  record?: string | (() => string)
  /**
   * For a step whose outcome no load can tell: the notice after a request without an answer, and the question before
   * the next try. As a function, `again` gets the question that the step asks anyway, and makes one of both. Requests
   * that must not happen twice have words for this already, unless `recheck` settles their outcome.
   */
  unsure?: { text: string; again: Question | ((usual?: string | Question) => Question) }
  /** Runs after a request without an answer. */
  unanswered?: (error: unknown, ...args: Args) => unknown
}

interface ActionFailure {
  text: string
  error: unknown
}

interface Action<Args extends unknown[]> {
  run: (...args: Args) => Promise<boolean>
  /** Whether any step that was begun here is still under way, or its result not yet shown. */
  busy: ComputedRef<boolean>
  /** Like `busy` for one row, given as a record or by its id, or for any row of a list. */
  isBusy: (rows: unknown) => boolean
  /** Whether the last try on this row got no answer, so that its outcome is unknown. */
  isUnsure: (row?: unknown) => boolean
  /** Frees the record of an unknown outcome, since the next try sends something else. */
  forget: () => void
  /** The last run's failure, until the next run begins or the screen sets it to null. */
  failure: ShallowRef<ActionFailure | null>
}

export const UNKNOWN_OUTCOME =
  'The service did not answer, so this may have been done all the same. Check before you try again.'
const STILL_UNKNOWN = 'It is still unknown whether this was done: what it changes could not be loaded. Try again.'
const STILL_OLD = 'The last step here was done, but its result could not be loaded. Try again.'
const KNOWN_AGAIN = 'What is shown is up to date again. Check whether this is still to be done.'
const LEFT = 'You left before this was sent, so it was not done.'
const UNDER_WAY = 'Another step on this is still under way. Try again in a moment.'
const LOST =
  'An earlier step here got no answer and may have been carried out all the same. Look whether it was before you go on.'
const UNSURE = {
  text: UNKNOWN_OUTCOME,
  again(usual?: string | Question): Question {
    if (!usual) return { title: 'Go on all the same?', message: LOST, ok: 'Go on', danger: true }
    const question = typeof usual === 'string' ? { message: usual } : usual
    return { ...question, message: `${LOST}\n\n${question.message}`, danger: true }
  },
}

/** Waits for loads that have just begun. Tells whether they succeeded in time; a failure is logged. */
const loaded = (begun: BegunLoads) =>
  inTime(outcomeOf(begun)).catch((error: unknown) => {
    logFailure(error)
    return false
  })

/** Rows are told apart by id, so a row stays busy when its list is refreshed meanwhile. */
const idOf = (row: unknown) => String((isRecord(row) ? row.id : row) ?? '')

/** The name of each component's records, for steps without a `record`. */
const kinds = new WeakMap<object, string>()
/** How many steps each open component has. */
const stepsOf = new WeakMap<object, number>()
let named = 0

/**
 * Names a step by its place among the component's steps, and the records that the component acts on. A screen that is
 * opened again gives the same names, and so finds what it has left under way.
 */
function namesHere(): { step: string; kind: string } {
  const screen = getCurrentInstance()
  const kind = (screen && kinds.get(screen.type)) ?? `#${++named}`
  if (!screen) return { step: kind, kind }
  kinds.set(screen.type, kind)
  const place = (stepsOf.get(screen) ?? 0) + 1
  stepsOf.set(screen, place)
  return { step: `${kind}.${place}`, kind }
}

/**
 * Makes a step of a request: question, request, notice, and the loads that show the result. The first argument is the
 * row that the step acts on, or a list of rows. From the press until the result is shown, no step of the screen is
 * taken on that row. `run` tells whether the step succeeded.
 *
 *     const { run: close } = useAction(closeTrade, {
 *       ask: ({ name }) => `Close ${name}?`,
 *       done: 'Trade closed',
 *       shows: loadTrades,
 *     })
 *
 * A request without an answer has not failed: the service may have done it all the same. What follows each outcome:
 *
 *     outcome      is said                  loads                 the next press on that row
 *     success      `done`                   `then`, `shows`       is taken once these have loaded
 *     refusal      its reason, or `failed`  `shows`               is taken
 *     no answer    `unsure`                 `recheck` or `shows`  is taken once that has loaded, or asks first
 *     failed load  what that load says      nothing               only loads
 *
 * Where no load settles what became of a request without an answer, the next press asks first. `recheck` settles it, and
 * so does `shows`, unless the request must not happen twice or `unsure` is given.
 */
export function useAction<Args extends unknown[], Answer>(
  action: (...args: Args) => Promise<Answer>,
  options: ActionOptions<Args, Answer> = {},
): Action<Args> {
  const { ask, done, failed, label, inPlace = false, timeout, then, answered, shows } = options
  const { away, left = LEFT, reads, repeatable = false, record, unsure = UNSURE, unanswered, closes, recheck } = options
  const failure = shallowRef<ActionFailure | null>(null)
  const { step, kind } = namesHere()
  /** Names of the records on which this very action has begun a step. */
  const own = shallowReactive(new Set<string>())
  let presses = 0
  let gone = false
  /** Tells whether the records that the last try may have changed have yet to load: the next press only does that. */
  let isUnseen = () => false
  tryOnScopeDispose(() => (gone = true))
  if (shows) showsRecords(() => (typeof record === 'function' ? [record()] : [record ?? kind, step]), shows)

  /**
   * Names the row's record. Without `record`, all steps of a screen share the names of its rows, but a step without a
   * row, or one that only reads, has a name of its own and holds up no other.
   */
  function recordOf(row: unknown): string {
    if (typeof record === 'function') return record()
    const id = idOf(row)
    return `${record ?? (id && !reads ? kind : step)} ${id}`
  }

  const recordsOf = (rows: unknown) => [
    ...new Set(Array.isArray(rows) && rows.length ? rows.map(recordOf) : [recordOf(rows)]),
  ]

  /**
   * The load that settles the outcome of a request without an answer. Without one, the next try asks. Where only
   * `recheck` can settle it, `shows` is no such load.
   */
  const settling = (needsRecheck: boolean) => recheck ?? (needsRecheck || options.unsure ? undefined : shows)

  function questionAgain(usual?: string | Question): Question {
    const { again } = unsure
    return typeof again === 'function' ? again(usual) : again
  }

  /** Tells whether the step may be taken: the user has said yes, or there was nothing or nobody to ask. */
  async function agreed(args: Args, isAgain: boolean): Promise<boolean> {
    const wanted = typeof ask === 'function' ? await readFirst(ask(...args)) : ask
    const question = isAgain ? questionAgain(wanted) : wanted
    if (!question || gone) return true
    return confirmAction(typeof question === 'string' ? { message: question } : question)
  }

  /** Sends the step's request, and hands back a failure instead of throwing it. */
  async function request(on: readonly string[], args: Args): Promise<{ answer: Answer } | { error: unknown }> {
    const click = lastClick()
    if (!reads) click.hasBegunStep = true
    // Only a record that has a name of its own is found again after a reload of the page.
    const keep = () => record && hold(on, { lasts: true })
    try {
      return { answer: accepted(await hearingOnceOnly(() => action(...args), keep)) }
    } catch (error) {
      logFailure(error, label)
      // A refused step has not begun: the second half of a double click may be another try.
      if (!hasUnknownOutcome(error)) click.hasBegunStep = false
      return { error }
    }
  }

  /** Loads the changed records anew, on this screen or on the one where the user is by now. */
  function show(on: readonly string[]): void {
    if (gone) showAnew(on)
    else shows?.().catch(logFailure)
  }

  /** Tells of the success, and begins the loads that show it. */
  function conclude(on: readonly string[], answer: Answer, args: Args): void {
    const said = (gone && away) || done
    const notice = typeof said === 'function' ? said(answer, ...args) : said
    if (typeof notice === 'object') notify(...notice)
    else if (notice) notify('positive', notice, ...(timeout === undefined ? [] : [{ timeout }]))
    if (!gone) {
      if (closes) closes.value = false
      then?.(answer, ...args)
      answered?.(...args)
    }
    show(on)
  }

  /** Keeps a failure for the screen, and shows a notice of it unless the screen shows it in place. */
  function tell(type: 'negative' | 'warning', text: string, error: unknown): void {
    failure.value = { text, error }
    const isShown = !gone && (typeof inPlace === 'function' ? inPlace(error) : inPlace)
    if (!isShown) notify(type, text)
  }

  /** After a request without an answer, the record takes no further step before it has loaded anew. */
  async function leaveOpen(on: readonly string[], error: unknown, args: Args): Promise<void> {
    tell('warning', withReason(unsure.text, error), error)
    if (closes) closes.value = false
    unanswered?.(error, ...args)
    const isOnceOnly = error instanceof ServiceFailure && error.isOnceOnly
    if (repeatable && !isOnceOnly) {
      release(on)
      return show(on)
    }
    const load = settling(isOnceOnly)
    hold(on, { isUnsure: true, asks: !load, lasts: Boolean(record) && isOnceOnly })
    if (gone) return show(on)
    if (load) await loadAnew(on, load)
    else await lookAgain()
  }

  /** Loads the records for the user to look at. The question before the next try stays, whatever they show. */
  async function lookAgain(): Promise<boolean> {
    if (!shows) return true
    const begun = loadsBegunIn(shows)
    const isLoaded = await loaded(begun)
    // After a failure, the user may load them in another way.
    isUnseen = () => !isLoaded && !begun.loads.some(hasSucceeded)
    return !isUnseen()
  }

  /** Loads what shows the outcome of the last step on these records. Once that has loaded, they are free. */
  async function loadAnew(on: readonly string[], load: () => unknown): Promise<boolean> {
    const sameSession = sessionGuard()
    const begun = loadsBegunIn(load)
    hold(on, { loads: begun.loads, isLate: false })
    const isLoaded = await loaded(begun)
    if (isLoaded && sameSession()) release(on)
    return isLoaded
  }

  /** While the last step's result isn't shown, a press only loads it. */
  async function clearUp(on: readonly string[], load: () => Promise<boolean>): Promise<void> {
    const stillMissing = on.some((one) => holdOn(one)?.isUnsure) ? STILL_UNKNOWN : STILL_OLD
    const isLoaded = await load()
    tell('warning', isLoaded ? KNOWN_AGAIN : stillMissing, failure.value?.error)
  }

  /** The load that shows the result of the last steps on these records, if there is one. */
  function wayToLoad(on: readonly string[]): (() => Promise<unknown>) | undefined {
    const load = settling(on.some((one) => holdOn(one)?.asks))
    if (load && on.some((one) => holdOn(one)?.isUnsure)) return load
    const shown = new Set(on.flatMap((one) => holdOn(one)?.loads ?? []).filter(({ reload }) => !reload.isGone))
    return shown.size ? () => loadAgain([...shown]) : load
  }

  /** Tells of a request that failed or that the service refused. */
  async function fail(on: readonly string[], error: unknown, args: Args): Promise<void> {
    if (!reads && hasUnknownOutcome(error)) return leaveOpen(on, error, args)
    tell('negative', typeof failed === 'function' ? failed(error, ...args) : apiErrorMessage(error, failed), error)
    const status = failureStatus(error) ?? 500
    // An answer that says "no success" has the status 200.
    if (!gone && status === 200) answered?.(...args)
    if (!reads && status < 500) show(on)
  }

  /** Takes the step. `isStale` tells that the last step on one of the records has a result that was not shown yet. */
  async function take(on: readonly string[], isStale: boolean, args: Args): Promise<boolean> {
    const sameSession = sessionGuard()
    const press = ++presses
    const isWanted = () => sameSession() && (reads !== 'newest' || press === presses)
    const load = isStale && wayToLoad(on)
    if (load || (isStale && isUnseen())) {
      await clearUp(on, load ? () => loadAnew(on, load) : lookAgain)
      return false
    }
    try {
      if (!(await agreed(args, isStale))) return false
    } catch (error) {
      logFailure(error, label)
      if (sameSession()) {
        await fail(on, error, args)
        return false
      }
    }
    if (!sameSession()) {
      if (!reads) tellStepUndone()
      return false
    }
    if (gone) {
      // Whoever pressed and left may believe that it was done, or has seen no question yet.
      if (!reads) notify('info', left)
      return false
    }
    failure.value = null
    const result = await request(on, args)
    if (!isWanted()) {
      if (!reads && 'error' in result) tellStepUndone(hasUnknownOutcome(result.error))
      return false
    }
    if ('error' in result) {
      await fail(on, result.error, args)
      return false
    }
    const { loads } = loadsBegunIn(() => conclude(on, result.answer, args))
    if (!reads) holdUntilShown(on, loads)
    return true
  }

  async function run(...args: Args): Promise<boolean> {
    const on = recordsOf(args[0])
    const taken = on.find((one) => stateOf(one) === 'busy')
    if (taken) {
      // Where the step was begun here, its button shows that it is busy: a second press needs no notice.
      if (holdOn(taken)?.step !== step || !own.has(taken)) notify('info', UNDER_WAY)
      return false
    }
    const sameSession = sessionGuard()
    const stale = on.filter((one) => stateOf(one) === 'stale')
    release(on.filter((one) => !stale.includes(one)))
    hold(on, { step, isRunning: true, reads: Boolean(reads) })
    for (const one of on) own.add(one)
    try {
      return await take(on, stale.length > 0, args)
    } finally {
      if (sameSession()) rest(on)
    }
  }

  /**
   * The records that this action may have taken. With `record` as a function, the step may have been begun on a screen
   * that has gone since.
   */
  const taken = () => (typeof record === 'function' ? [...own, record()] : [...own])
  const isTaken = (on: string) => holdOn(on)?.step === step && stateOf(on) === 'busy'
  return {
    run,
    busy: computed(() => taken().some(isTaken)),
    isBusy: (rows) => recordsOf(rows).some(isTaken),
    isUnsure: (row) => holdOn(recordOf(row))?.isUnsure === true && stateOf(recordOf(row)) !== 'free',
    forget: () => release([...own, recordOf(undefined)]),
    failure,
  }
}
