import { answerFields } from '@/app/remoteCall'
import type { Data } from '@/types/remote/answers'

/** Reads an answer about visitors. An empty answer is a failure: it must not pass for days without visits. */
export function visitsIn<Told extends object>(answer: Data<Told>): Partial<Told> {
  const told = answerFields<Told>(answer)
  if (!Object.keys(told).length) throw new Error('The service sent an empty answer')
  return told
}
