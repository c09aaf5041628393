import { apiErrorMessage, failureBody, hasUnknownOutcome, messageOf, ServiceFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import type { PlaygroundExecuteResult } from '@/types/playground'

/** The outcome of a call. With `isUnanswered`, no answer came, and the call may have been carried out all the same. */
export type CallOutcome<Answer = PlaygroundExecuteResult> = Answer & { isUnanswered?: boolean }

/** The reason for a refusal. Playgrounds tell it under `error`, unlike other parts of the service. */
export const reasonOf = (error: unknown, fallback: string) =>
  failureBody(error)?.error || apiErrorMessage(error, fallback)

/** Reads the body of an answer. Only one that says so is a success. */
export function answerIn<Answer extends { success?: boolean }>(answer: Answer): Answer {
  if (!isRecord(answer)) throw new ServiceFailure('The service sent a page instead of an answer')
  return { ...answer, success: answer.success === true }
}

/** The outcome to show for a failed call, with the body of the refusal if there was one. */
export const outcomeOf = (error: unknown): CallOutcome => ({
  ...failureBody(error),
  success: false,
  error: reasonOf(error, messageOf(error, 'Request failed')),
  isUnanswered: hasUnknownOutcome(error),
})

export const jsonText = (value: unknown): string => JSON.stringify(value, null, 2) ?? ''

/** Writes what the broker sent, or the error where it sent nothing. */
export const responseText = ({ success, data, error, error_class }: PlaygroundExecuteResult) =>
  jsonText(success ? data : { error: error ?? undefined, class: error_class ?? undefined })
