import { isRecord } from '@/shared/answers/rows'
import { useAuthStore } from '@/stores/authStore'

/** Asks only for who is signed in, and takes only a record for an answer. */
export async function askFeed<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  if (!useAuthStore().accessToken) throw new Error('Authentication required')
  const answer = await ask()
  if (!isRecord(answer)) throw new Error('Invalid response format')
  return answer
}
