import { ref, shallowRef, watch } from 'vue'
import { failureStatus } from '@/shared/answers/failures'
import { useAction, type ActionOptions } from '@/shared/steps/useAction'
import type { PlaygroundExecuteResult } from '@/types/playground'
import { answerIn, answerOf, type HeldAnswer } from './answers'

/**
 * A call whose answer is held to be read, also when it is a refusal or when none came. It goes when `of` changes, what
 * the call is made for.
 */
export function useExecution<Sent extends unknown[], Answer extends PlaygroundExecuteResult>(
  send: (...sent: Sent) => Promise<Answer>,
  { of, ...options }: ActionOptions<Sent, Answer> & { of: () => unknown },
) {
  const answer = shallowRef<HeldAnswer<Answer | PlaygroundExecuteResult> | null>(null)
  /** Milliseconds that the last call took, if its answer tells. */
  const took = ref<number | null>(null)

  watch(of, () => (answer.value = null))

  async function execute(...sent: Sent): Promise<Answer> {
    took.value = null
    answer.value = null
    const before = of()
    const hold = (given: HeldAnswer<Answer | PlaygroundExecuteResult>) => {
      if (of() !== before) return
      answer.value = given
      took.value = given.execution_time_ms ?? null
    }
    try {
      const given = answerIn(await send(...sent))
      hold(given)
      return given
    } catch (error) {
      const given = answerOf(error)
      hold(given)
      // A fault that tells its reason is an attempt, too.
      if ((failureStatus(error) ?? 0) >= 500 && !given.isUnanswered) void options.shows?.()
      throw error
    }
  }

  return { ...useAction(execute, options), answer, took }
}
