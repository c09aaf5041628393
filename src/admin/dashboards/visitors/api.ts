import { answerFields } from '@/app/remoteCall'
import type { Data } from '@/types/remote/answers'

/** Reads an answer about visitors. An empty answer is a failure: it must not pass for days without visits. */
export function visitsIn<Visits extends object>(answer: Data<Visits>): Partial<Visits> {
  const visits = answerFields(answer)
  if (!Object.keys(visits).length) throw new Error('The service sent an empty answer')
  return visits
}
