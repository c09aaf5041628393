import { computed, ref, shallowRef, watch } from 'vue'
import { failureStatus } from '@/shared/answers/failures'
import { useAction, type ActionOptions } from '@/shared/steps/useAction'
import type { PlaygroundExecuteResult } from '@/types/playground'
import { answerIn, outcomeOf, type CallOutcome } from './answers'

type Target = string | number | null

interface ExecutionOptions<Sent extends unknown[], Answer> extends Omit<ActionOptions<Sent, Answer>, 'inPlace'> {
  /** What the call is made for, as the chosen account: its answer is shown with no other. */
  target: () => Target
  /** Failures are read in the answer alone, without a notice. */
  inPlace?: boolean
}

/** A call whose answer stays on the screen to be read, also when it is a refusal or when none came. */
export function useExecution<Sent extends unknown[], Answer extends PlaygroundExecuteResult>(
  send: (...sent: Sent) => Promise<Answer>,
  { target, inPlace = false, ...options }: ExecutionOptions<Sent, Answer>,
) {
  const last = shallowRef<{ target: Target; outcome: CallOutcome<Answer | PlaygroundExecuteResult> } | null>(null)
  const answer = computed(() => (last.value?.target === target() ? last.value.outcome : null))
  /** Milliseconds that the last call took, if its answer tells. */
  const took = ref<number | null>(null)

  // An answer that was seen doesn't come back. One that came late is shown when its target is chosen again.
  watch(target, (_, former) => {
    if (last.value?.target === former) last.value = null
  })

  async function execute(...sent: Sent): Promise<Answer> {
    last.value = null
    took.value = null
    const calledFor = target()
    const show = (outcome: CallOutcome<Answer | PlaygroundExecuteResult>) => {
      last.value = { target: calledFor, outcome }
      took.value = outcome.execution_time_ms ?? null
    }
    try {
      const accepted = answerIn(await send(...sent))
      show(accepted)
      return accepted
    } catch (error) {
      const outcome = outcomeOf(error)
      show(outcome)
      // A fault that tells its reason is an attempt, too.
      if ((failureStatus(error) ?? 0) >= 500 && !outcome.isUnanswered) void options.shows?.()
      throw error
    }
  }

  const action = useAction(execute, {
    ...options,
    // Once another target is chosen, the answer isn't in sight, and a notice has to tell of the failure.
    inPlace: () => inPlace && answer.value !== null,
  })
  return { ...action, answer, took }
}
