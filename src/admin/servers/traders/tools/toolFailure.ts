import { failureBody, failureStatus, messageOf } from '@/shared/answers/failures'

/**
 * Tells why a tool failed: in the service's words, as `refused` for a refusal without words, or by the request's
 * failure.
 */
export function toolFailure(error: unknown, refused: string, lost: string): string {
  const said = failureBody(error)?.message
  if (said || failureStatus(error) === 200) return said || refused
  return messageOf(error, lost)
}
