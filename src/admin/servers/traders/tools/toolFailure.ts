import { failureBody, failureStatus, messageOf } from '@/shared/answers/failures'

/** What the service said, else what went wrong on the way. A refusal has no words of its own. */
export function toolFailure(error: unknown, refused: string, lost: string): string {
  const said = failureBody(error)?.message
  if (said || failureStatus(error) === 200) return said || refused
  return messageOf(error, lost)
}
