import { ref, shallowRef } from 'vue'
import { failureStatus } from '@/shared/failures'
import { useAction, type ActionOptions } from '@/shared/useAction'
import type { PlaygroundExecuteResult } from '@/types/playground'
import { answerIn, answerOf, type HeldAnswer } from './answers'

/** A call whose answer is held to be read, also when it is a refusal or when none came. */
export function useExecution<Sent extends unknown[], Answer extends PlaygroundExecuteResult>(
  send: (...sent: Sent) => Promise<Answer>,
  options: ActionOptions<Sent, Answer>,
) {
  const answer = shallowRef<HeldAnswer<Answer | PlaygroundExecuteResult> | null>(null)
  /** Milliseconds that the last call took, if its answer tells. */
  const took = ref<number | null>(null)

  async function execute(...sent: Sent): Promise<Answer> {
    answer.value = took.value = null
    try {
      const given = answerIn(await send(...sent))
      answer.value = given
      return given
    } catch (error) {
      answer.value = answerOf(error)
      // A fault that tells its reason is an attempt, too.
      if ((failureStatus(error) ?? 0) >= 500 && !answer.value.isUnanswered) void options.shows?.()
      throw error
    } finally {
      took.value = answer.value?.execution_time_ms ?? null
    }
  }

  return { ...useAction(execute, options), answer, took }
}
