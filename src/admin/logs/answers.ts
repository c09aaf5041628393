import { answerFields } from '@/app/remoteCall'
import { accepted, failureBody, failureStatus, messageOf } from '@/shared/answers/failures'

/** Reads the answer to a step. Only an answer that says `success: true` is a success. */
export function doneOf<Result extends { success?: boolean }>(body: Result): Partial<Result> {
  const answer = answerFields(body)
  return accepted({ ...answer, success: answer.success === true })
}

/** Tells why a step failed. A refusal has its reason in `error`, while a failed request tells its own. */
export const reasonOr = (fallback: string) => (error: unknown) => {
  if (failureStatus(error) === 200) return failureBody(error)?.error || failureBody(error)?.message || fallback
  return messageOf(error, fallback)
}
