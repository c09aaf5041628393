import { ref } from 'vue'
import { accepted, failureStatus, hasUnknownOutcome, logFailure } from '@/shared/answers/failures'
import type { ActionAnswer } from '@/types/api'
import type { Data } from '@/types/remote/answers'
import { errorMessageOr } from './googleAuthErrors'

interface Texts {
  done: string
  failed: string
  /** The text for a refusal by the service, where `failed` would say too little. */
  refused?: string
}

/**
 * Holds the state of one step of the password reset, which `ask` requests. The texts are used where the service gives
 * none of its own.
 */
export function useResetRequest(ask: () => Promise<ActionAnswer & Data<ActionAnswer>>, texts: Texts) {
  const sending = ref(false)
  const done = ref(false)
  const error = ref('')
  /** Whether a try got no answer and may have been carried out. Later tries may fail for that very reason. */
  const isUnsure = ref(false)
  const result = ref(texts.done)

  function fail(failure: unknown): void {
    logFailure(failure, 'Password reset failed:')
    if (hasUnknownOutcome(failure)) {
      isUnsure.value = true
      return
    }
    const isRefusal = (failureStatus(failure) ?? 500) < 500
    error.value = errorMessageOr(failure, (isRefusal && texts.refused) || texts.failed)
  }

  async function send(): Promise<void> {
    error.value = ''
    sending.value = true
    try {
      const answer = await ask()
      result.value = accepted(answer?.data)?.message || answer?.message || result.value
      done.value = true
    } catch (failure) {
      fail(failure)
    } finally {
      sending.value = false
    }
  }

  return { sending, done, error, isUnsure, result, send }
}
