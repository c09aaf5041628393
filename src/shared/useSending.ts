import { ref } from 'vue'
import type { Question } from './confirmAction'
import { accepted, apiErrorMessage, hasUnknownOutcome } from './failures'
import { idOf, useAction, type ActionOptions } from './useAction'

export const MAY_BE_SENT =
  'The service did not answer, so this may have been sent all the same. Look whether it arrived before you send it again.'

const AGAIN: Question = {
  title: 'Send again?',
  message: 'The last try got no answer and may have reached everybody already. Send it once more?',
  ok: 'Send again',
  danger: true,
}

interface SendingOptions<Args extends unknown[], Answer> extends Omit<
  ActionOptions<Args, Answer>,
  'ask' | 'failed' | 'recheck'
> {
  /** Shown when a refusal brings no text of its own; as a function, the text of any refusal. */
  failed: string | ((error: unknown) => string)
  /** Follows a try without an answer: loads what shows whether it arrived. */
  look?: () => unknown
}

/**
 * What reaches people and can't be called back. A try without an answer may have reached them all the same: the user is
 * told so, and any further try asks first, until one succeeds or the screen forgets it.
 */
export function useSending<Args extends unknown[], Answer>(
  send: (...args: Args) => Promise<Answer>,
  { failed, look, ...options }: SendingOptions<Args, Answer>,
) {
  const unsure = ref(new Set<string>())
  const isUnsure = (row?: unknown) => unsure.value.has(idOf(row))

  async function attempt(...args: Args): Promise<Answer> {
    const row = idOf(args[0])
    try {
      const answer = accepted(await send(...args))
      unsure.value.delete(row)
      return answer
    } catch (error) {
      if (hasUnknownOutcome(error)) {
        unsure.value.add(row)
        look?.()
      }
      throw error
    }
  }

  const refusal = (error: unknown) => (typeof failed === 'function' ? failed(error) : apiErrorMessage(error, failed))
  const action = useAction(attempt, {
    ...options,
    ask: (...args) => (isUnsure(args[0]) ? AGAIN : ''),
    failed: (...[error]) => (hasUnknownOutcome(error) ? MAY_BE_SENT : refusal(error)),
  })
  return { ...action, isUnsure, forget: () => unsure.value.clear() }
}
