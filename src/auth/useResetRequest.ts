import { ref } from 'vue'
import { accepted } from '@/shared/failures'
import { errorMessageOr } from '@/shared/googleAuthErrors'
import type { ActionAnswer } from '@/types/api'
import type { Data } from '@/types/remote/answers'

/** One step of the password reset, asked for by `ask`. Both texts stand where the service gives none of its own. */
export function useResetRequest(
  ask: () => Promise<ActionAnswer & Data<ActionAnswer>>,
  texts: { done: string; failed: string },
) {
  const sending = ref(false)
  const done = ref(false)
  const error = ref('')
  const result = ref(texts.done)

  async function send(): Promise<void> {
    error.value = ''
    sending.value = true
    try {
      const answer = await ask()
      result.value = accepted(answer?.data)?.message || answer?.message || result.value
      done.value = true
    } catch (failure) {
      error.value = errorMessageOr(failure, texts.failed)
    } finally {
      sending.value = false
    }
  }

  return { sending, done, error, result, send }
}
