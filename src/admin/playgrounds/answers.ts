import { apiErrorMessage, failureBody, hasUnknownOutcome, messageOf, ServiceFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import type { PlaygroundExecuteResult } from '@/types/playground'

/** What became of a call. One without an answer may have been carried out all the same. */
export type CallOutcome<Answer = PlaygroundExecuteResult> = Answer & { isUnanswered?: boolean }

/** Why a playground refuses: its bodies say so under `error`. */
export const reasonOf = (error: unknown, fallback: string) =>
  failureBody(error)?.error || apiErrorMessage(error, fallback)

/** The answer body; only one that says so is a success. */
export function answerIn<Answer extends { success?: boolean }>(answer: Answer): Answer {
  if (!isRecord(answer)) throw new ServiceFailure('The service sent a page instead of an answer')
  return { ...answer, success: answer.success === true }
}

/** What a failed call leaves to look at: the refusal's own body, when there was one. */
export const outcomeOf = (error: unknown): CallOutcome => ({
  ...failureBody(error),
  success: false,
  error: reasonOf(error, messageOf(error, 'Request failed')),
  isUnanswered: hasUnknownOutcome(error),
})

export const jsonText = (value: unknown): string => JSON.stringify(value, null, 2) ?? ''

/** What the broker sent, or why there is nothing from it. */
export const responseText = ({ success, data, error, error_class }: PlaygroundExecuteResult) =>
  jsonText(success ? data : { error: error ?? undefined, class: error_class ?? undefined })
