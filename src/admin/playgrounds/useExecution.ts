import { computed, ref, shallowRef, watch } from 'vue'
import { failureStatus } from '@/shared/answers/failures'
import { useAction, type ActionOptions } from '@/shared/steps/useAction'
import type { PlaygroundExecuteResult } from '@/types/playground'
import { answerIn, outcomeOf, type CallOutcome } from './answers'

type Target = string | number | null

interface ExecutionOptions<Sent extends unknown[], Answer> extends Omit<ActionOptions<Sent, Answer>, 'inPlace'> {
  /** What the call is made for, such as the chosen account. The answer is shown only while this target is chosen. */
  target: () => Target
  /** Whether a failure is shown only in place of the answer, without a notice. */
  inPlace?: boolean
}

/** Makes a call whose outcome stays on the screen to be read, be it an answer, a refusal or no answer at all. */
export function useExecution<Sent extends unknown[], Answer extends PlaygroundExecuteResult>(
  send: (...sent: Sent) => Promise<Answer>,
  { target, inPlace = false, ...options }: ExecutionOptions<Sent, Answer>,
) {
  const last = shallowRef<{ target: Target; outcome: CallOutcome<Answer | PlaygroundExecuteResult> } | null>(null)
  const answer = computed(() => (last.value?.target === target() ? last.value.outcome : null))
  /** How long the last call took, in milliseconds, if its answer tells. */
  const took = ref<number | null>(null)

  // An outcome that was on the screen is dropped when another target is chosen. One that comes later than that is kept
  // until its own target is chosen again.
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
      // `useAction` loads nothing after a fault of the service. One that tells its reason is an attempt, too, and the
      // history lists it.
      if ((failureStatus(error) ?? 0) >= 500 && !outcome.isUnanswered) void options.shows?.()
      throw error
    }
  }

  const action = useAction(execute, {
    ...options,
    // Once another target is chosen, the outcome is out of sight, so a notice has to tell of the failure.
    inPlace: () => inPlace && answer.value !== null,
  })
  return { ...action, answer, took }
}
