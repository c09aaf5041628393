import type { ApiAnswer } from '@/app/apiService'
import { accepted } from '@/shared/failures'
import type { ActionAnswer } from '@/types/api'

/** What the service says of a done request, beside its data or in it; empty when it says nothing. */
export function answerMessage(answer: ApiAnswer<ActionAnswer | null>): string {
  const { message } = answer
  const inner = accepted(answer.data)?.message
  return inner || (typeof message === 'string' ? message : '')
}
