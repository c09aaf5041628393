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
import { lastClick } from './lastClick'
import { notify } from './notify'
import { hearingOnceOnly } from './onceOnlySteps'
import { hold, holdOn, holdUntilShown, inTime, release, rest, stateOf } from './records'
import { loadAgain, loadsBegunIn } from './reloads'
import { showAnew, showsRecords } from './shownRecords'

/** A text, or whatever else `notify` takes. */
type Notice = string | Readonly<Parameters<typeof notify>>

export interface ActionOptions<Args extends unknown[], Answer> {
  /**
   * Asked first; the action runs only after a yes. Where it tells of a record, it may first read how that is by now: when
   * this fails, the step has failed.
   */
  ask?: string | Question | ((...args: Args) => string | Question | Promise<string | Question>)
  /** The notice after success, wherever the user is by then; an empty text shows none. */
  done?: Notice | ((answer: Answer, ...args: Args) => Notice)
  /** The notice after success for who has left the screen that shows it otherwise. */
  away?: (answer: Answer, ...args: Args) => Notice
  /** Shown when a failure brings no text of its own; as a function, the text of any failure. */
  failed?: string | ((error: unknown, ...args: Args) => string)
  /** Put before the failure in the log. */
  label?: string
  /** Which failures the screen shows itself, from `failure`, as inside a dialog. The others are told by a notice. */
  inPlace?: boolean | ((error: unknown) => boolean)
  /** Milliseconds that the notice of success stays. */
  timeout?: number
  /**
   * Loads what the screen shows of the records that the step changes, and tells `false` when that failed. It follows a
   * success, a refusal (somebody else may have taken the same step before), a request without an answer, and what was
   * begun on another screen and left before its end. Until it has succeeded the record takes no further step; only a
   * refusal leaves it free.
   */
  shows?: () => Promise<boolean>
  /**
   * The dialog of a form that would only do the same again, as where it credits an amount. It closes after a success, and
   * after a request without an answer: what `shows` loads then tells.
   */
  closes?: Ref<boolean>
  /** What else follows a success while the screen is still there. Loads that it begins are waited for, too. */
  then?: (answer: Answer, ...args: Args) => unknown
  /** Follows whatever the service answered, a refusal too, but no failed request. It comes after `then`. */
  answered?: (...args: Args) => unknown
  /**
   * In place of `shows` after a request without an answer, where that takes another load, or has to close a form that
   * would only do the same again.
   */
  recheck?: () => Promise<boolean>
  /** It changes nothing. Of several presses each is followed, or only the newest, as where a form opens. */
  reads?: 'each' | 'newest'
  /**
   * Done twice it is as if done once, as where a form sets what it shows: another try asks nothing. It doesn't hold for
   * what the service may do only once.
   */
  repeatable?: boolean
  /**
   * What its rows are, as "trade", so that steps on them elsewhere know of it too. As a function, the whole name of what
   * it acts on, as "trade 7", where the first argument isn't that.
   */
  record?: string | (() => string)
  /**
   * What is said, and asked before another try, where no load tells what became of the last one. As a function, the question
   * takes in what is asked anyway.
   */
  unsure?: { text: string; again: Question | ((usual?: string | Question) => Question) }
  /** Follows a request without an answer. */
  unanswered?: (error: unknown, ...args: Args) => unknown
}

interface ActionFailure {
  text: string
  error: unknown
}

interface Action<Args extends unknown[]> {
  run: (...args: Args) => Promise<boolean>
  /** Whether anything that was begun here is still under way, or not yet shown. */
  busy: ComputedRef<boolean>
  /** The same for this row, named by itself or by its id, or for any in a list of them. */
  isBusy: (rows: unknown) => boolean
  /** Whether it is unknown what became of the last try on this row. */
  isUnsure: (row?: unknown) => boolean
  /** What is sent next is something else than the last try. */
  forget: () => void
  /** What became of the last run, until the next one or until the screen empties it. */
  failure: ShallowRef<ActionFailure | null>
}

export const UNKNOWN_OUTCOME =
  'The service did not answer, so this may have been done all the same. Check before you try again.'
const STILL_UNKNOWN = 'It is still unknown whether this was done: what it changes could not be loaded. Try again.'
const STILL_OLD = 'The last step here was done, but its result could not be loaded. Try again.'
const KNOWN_AGAIN = 'What is shown is up to date again. Check whether this is still to be done.'
const UNDER_WAY = 'Another step on this is still under way. Try again in a moment.'
const UNSURE = {
  text: UNKNOWN_OUTCOME,
  again: {
    title: 'Try again?',
    message: 'The last try got no answer and may have been carried out all the same. Do it once more?',
    ok: 'Do it again',
    danger: true,
  },
}

const loaded = (load: unknown) =>
  inTime(load).catch((error: unknown) => {
    logFailure(error)
    return false
  })

/** Rows are told apart by id, so a row stays busy when its list is refreshed meanwhile. */
const idOf = (row: unknown) => String((isRecord(row) ? row.id : row) ?? '')

const kinds = new WeakMap<object, string>()
const stepsOf = new WeakMap<object, number>()
let named = 0

/** Names a step and the records that its screen acts on. A screen that is opened again gives the same names. */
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
 * What a click does: question, request, notice, what follows. The first argument is the row it acts on, or a list of
 * them. From the press until what it changed is shown, neither this nor another step of the screen is taken on that row.
 * Tells whether it succeeded.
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
 *     no answer    `unsure`                 `recheck` or `shows`  is taken once that has loaded, or `unsure` asks first
 *     failed load  what that load says      nothing               only loads
 */
export function useAction<Args extends unknown[], Answer>(
  action: (...args: Args) => Promise<Answer>,
  options: ActionOptions<Args, Answer> = {},
): Action<Args> {
  const { ask, done, failed, label, inPlace = false, timeout, then, answered, shows } = options
  const { away, reads, repeatable = false, record, unsure = UNSURE, unanswered, closes } = options
  const { recheck = options.unsure ? undefined : shows } = options
  const failure = shallowRef<ActionFailure | null>(null)
  const { step, kind } = namesHere()
  /** The records that were taken from here. */
  const own = shallowReactive(new Set<string>())
  let presses = 0
  let gone = false
  /** What the last try may have changed hasn't loaded yet, and the next question asks to look at it. */
  let isUnseen = false
  tryOnScopeDispose(() => (gone = true))
  if (shows) showsRecords(() => (typeof record === 'function' ? [record()] : [record ?? kind, step]), shows)

  function recordOf(row: unknown): string {
    if (typeof record === 'function') return record()
    const id = idOf(row)
    return `${record ?? (id && !reads ? kind : step)} ${id}`
  }

  const recordsOf = (rows: unknown) => [
    ...new Set(Array.isArray(rows) && rows.length ? rows.map(recordOf) : [recordOf(rows)]),
  ]

  async function agreed(args: Args, isAgain: boolean): Promise<boolean> {
    const wanted = typeof ask === 'function' ? await readFirst(ask(...args)) : ask
    const { again } = unsure
    const question = !isAgain ? wanted : typeof again === 'function' ? again(wanted) : again
    if (!question) return true
    if (gone) return false
    return confirmAction(typeof question === 'string' ? { message: question } : question)
  }

  async function request(on: readonly string[], args: Args): Promise<{ answer: Answer } | { error: unknown }> {
    const click = lastClick()
    if (!reads) click.hasBegunStep = true
    // Only a record that has a name of its own is found again after a reload of the page.
    const keep = () => record && hold(on, { lasts: true })
    try {
      return { answer: accepted(await hearingOnceOnly(() => action(...args), keep)) }
    } catch (error) {
      logFailure(error, label)
      // The next press is another try.
      if (!hasUnknownOutcome(error)) click.hasBegunStep = false
      return { error }
    }
  }

  /** What the step has changed, here or where its person is by now. */
  function show(on: readonly string[]): void {
    if (gone) showAnew(on)
    else shows?.().catch(logFailure)
  }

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

  function tell(type: 'negative' | 'warning', text: string, error: unknown): void {
    failure.value = { text, error }
    const isShown = !gone && (typeof inPlace === 'function' ? inPlace(error) : inPlace)
    if (!isShown) notify(type, text)
  }

  /** Nothing more is done on the record before what may have changed has loaded. */
  async function leaveOpen(on: readonly string[], error: unknown, args: Args): Promise<void> {
    tell('warning', unsure.text, error)
    if (closes) closes.value = false
    unanswered?.(error, ...args)
    const isOnceOnly = error instanceof ServiceFailure && error.isOnceOnly
    if (repeatable && !isOnceOnly) {
      release(on)
      return show(on)
    }
    hold(on, { isUnsure: true, lasts: Boolean(record) && isOnceOnly })
    if (gone) return show(on)
    if (recheck) await loadAnew(on, recheck)
    else await lookAgain()
  }

  /** The question stays, whatever this tells. */
  async function lookAgain(): Promise<boolean> {
    if (shows) isUnseen = !(await loaded(shows()))
    return !isUnseen
  }

  async function loadAnew(on: readonly string[], load: () => unknown): Promise<boolean> {
    const sameSession = sessionGuard()
    const { result, loads } = loadsBegunIn(load)
    hold(on, { loads, isLate: false })
    const isLoaded = await loaded(result)
    if (isLoaded && sameSession()) release(on)
    return isLoaded
  }

  /** The last step's result isn't shown yet: this press only loads it. */
  async function clearUp(on: readonly string[], load: () => Promise<boolean>): Promise<void> {
    const isUnsure = on.some((one) => holdOn(one)?.isUnsure)
    const isLoaded = await load()
    tell('warning', isLoaded ? KNOWN_AGAIN : isUnsure ? STILL_UNKNOWN : STILL_OLD, failure.value?.error)
  }

  /** How to learn what became of the last steps on these, if there is a way. */
  function wayToLoad(on: readonly string[]): (() => Promise<unknown>) | undefined {
    const isUnsure = on.some((one) => holdOn(one)?.isUnsure)
    const shown = new Set(on.flatMap((one) => holdOn(one)?.loads ?? []).filter(({ reload }) => !reload.isGone))
    return (isUnsure && recheck) || !shown.size ? recheck : () => loadAgain([...shown])
  }

  async function fail(on: readonly string[], error: unknown, args: Args): Promise<void> {
    if (!reads && hasUnknownOutcome(error)) return leaveOpen(on, error, args)
    tell('negative', typeof failed === 'function' ? failed(error, ...args) : apiErrorMessage(error, failed), error)
    const status = failureStatus(error) ?? 500
    if (!gone && status === 200) answered?.(...args)
    if (!reads && status < 500) show(on)
  }

  async function take(on: readonly string[], isOpen: boolean, args: Args): Promise<boolean> {
    const sameSession = sessionGuard()
    const press = ++presses
    const isWanted = () => sameSession() && (reads !== 'newest' || press === presses)
    const load = isOpen && wayToLoad(on)
    if (load || (isOpen && isUnseen)) {
      await clearUp(on, load ? () => loadAnew(on, load) : lookAgain)
      return false
    }
    try {
      if (!(await agreed(args, isOpen)) || gone || !sameSession()) return false
    } catch (error) {
      logFailure(error, label)
      if (sameSession()) await fail(on, error, args)
      return false
    }
    failure.value = null
    const result = await request(on, args)
    if (!isWanted()) return false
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
      // A second press says nothing where its button shows why.
      if (holdOn(taken)?.step !== step || !own.has(taken)) notify('info', UNDER_WAY)
      return false
    }
    const sameSession = sessionGuard()
    const open = on.filter((one) => stateOf(one) === 'stale')
    release(on.filter((one) => !open.includes(one)))
    hold(on, { step, isRunning: true })
    for (const one of on) own.add(one)
    try {
      return await take(on, open.length > 0, args)
    } finally {
      if (sameSession()) rest(on)
    }
  }

  /** Also what a screen that has gone since has begun, where it can be told from here. */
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
