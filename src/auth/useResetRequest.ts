import { ref } from 'vue'
import { apiService } from '@/app/apiService'
import { accepted } from '@/shared/failures'
import { errorMessageOr } from '@/shared/googleAuthErrors'
import type { ActionAnswer } from '@/types/api'

/** One step of the password reset. Both texts stand where the service gives none of its own. */
export function useResetRequest(path: string, texts: { done: string; failed: string }) {
  const sending = ref(false)
  const done = ref(false)
  const error = ref('')
  const result = ref(texts.done)

  async function send(body: object): Promise<void> {
    error.value = ''
    sending.value = true
    try {
      const answer = accepted(await apiService.post<ActionAnswer | null>(path, body))
      const inner = accepted(answer.data)?.message
      result.value = inner || (typeof answer.message === 'string' && answer.message) || result.value
      done.value = true
    } catch (failure) {
      error.value = errorMessageOr(failure, texts.failed)
    } finally {
      sending.value = false
    }
  }

  return { sending, done, error, result, send }
}
