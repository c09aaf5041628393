import { answerFields } from '@/app/remoteCall'
import { accepted, failureBody, failureStatus, messageOf } from '@/shared/answers/failures'

/** What was done. Only an answer that says so is a success. */
export function doneOf<Result extends { success?: boolean }>(body: Result): Partial<Result> {
  const answer = answerFields<Result>(body)
  return accepted({ ...answer, success: answer.success === true })
}

/** A refusal gives its reason in `error`; a request that failed tells it itself. */
export const reasonOr = (fallback: string) => (error: unknown) => {
  if (failureStatus(error) === 200) return failureBody(error)?.error || failureBody(error)?.message || fallback
  return messageOf(error, fallback)
}
