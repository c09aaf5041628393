import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { answerFields } from '@/app/remoteCall'
import { accepted } from '@/shared/failures'

/** What the service tells of visitors. An empty answer is none: it must not pass for a day without visits. */
export async function fetchVisits<Answer extends object>(path: string, params = {}): Promise<Partial<Answer>> {
  const { data } = await http.get<unknown>(serviceAddress(`/api/v1/admin/${path}`), { params })
  const answer = answerFields<Answer>(accepted(data))
  if (!Object.keys(answer).length) throw new Error('The service sent an empty answer')
  return answer
}
