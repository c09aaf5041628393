import { isRecord } from '@/shared/answers/rows'
import { useAuthStore } from '@/stores/authStore'

/** Sends a request about the feed, but only for a signed-in user. An answer that is no record counts as a failure. */
export async function askFeed<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  if (!useAuthStore().accessToken) throw new Error('Authentication required')
  const answer = await ask()
  if (!isRecord(answer)) throw new Error('Invalid response format')
  return answer
}
