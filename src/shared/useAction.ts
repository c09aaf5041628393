import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref, type ComputedRef } from 'vue'
import { confirmAction, type Question } from './confirmAction'
import { accepted, apiErrorMessage, logFailure } from './failures'
import { notify } from './notify'
import { sessionGuard } from './sessionGuard'
import { isRecord } from './storedJson'

interface ActionOptions<Args extends unknown[], Answer> {
  /** Asked first; the action runs only after a yes. */
  ask?: string | Question | ((...args: Args) => string | Question)
  /** The notice after success; an empty text shows none. */
  done?: string | ((answer: Answer, ...args: Args) => string)
  /** Shown when a failure brings no text of its own. */
  failed?: string
  /** Follows a success while the screen is still there. */
  then?: (answer: Answer, ...args: Args) => unknown
}

interface Action<Args extends unknown[]> {
  run: (...args: Args) => Promise<boolean>
  busy: ComputedRef<boolean>
  /** Whether the action runs for this row, named by itself or by its id. */
  isBusy: (row: unknown) => boolean
}

/** Rows are told apart by id, so a row stays busy when its list is refreshed meanwhile. */
const idOf = (row: unknown) => String((isRecord(row) ? row.id : row) ?? '')

/**
 * What a click does: question, request, notice, what follows. The first argument is the row it acts on; one row's
 * action never runs twice at once. Tells whether it succeeded.
 */
export function useAction<Args extends unknown[], Answer>(
  action: (...args: Args) => Promise<Answer>,
  { ask, done, failed, then }: ActionOptions<Args, Answer> = {},
): Action<Args> {
  const running = ref(new Set<string>())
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
      logFailure(error)
      return { error }
    }
  }

  function conclude(answer: Answer, args: Args): void {
    const notice = typeof done === 'function' ? done(answer, ...args) : done
    if (notice) notify('positive', notice)
    if (!gone) then?.(answer, ...args)
  }

  async function run(...args: Args): Promise<boolean> {
    const row = idOf(args[0])
    if (running.value.has(row)) return false
    const sameSession = sessionGuard()
    running.value.add(row)
    try {
      if (!(await agreed(args)) || gone || !sameSession()) return false
      const result = await request(args)
      if (!sameSession()) return false
      if ('error' in result) {
        notify('negative', apiErrorMessage(result.error, failed))
        return false
      }
      conclude(result.answer, args)
      return true
    } finally {
      running.value.delete(row)
    }
  }

  return { run, busy: computed(() => running.value.size > 0), isBusy: (row) => running.value.has(idOf(row)) }
}
