import { answerFields } from '@/app/remoteCall'
import type { Data } from '@/types/remote/answers'

/** What an answer tells of visitors. An empty one is none: it must not pass for a day without visits. */
export function visitsIn<Told extends object>(answer: Data<Told>): Partial<Told> {
  const told = answerFields<Told>(answer)
  if (!Object.keys(told).length) throw new Error('The service sent an empty answer')
  return told
}
