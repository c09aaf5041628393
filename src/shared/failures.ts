import type { ApiError } from '@/types/api'
import { withoutSecrets } from './secrets'

/** What a failed request leaves: the HTTP client's own record, read without depending on it. */
interface RequestFailure {
  response?: { status?: number; data?: unknown }
  config?: { url?: string }
}

/** The body of the service's answer to a failed request, or nothing when there was none. */
export function failureBody(error: unknown): ApiError | undefined {
  const body = (error as RequestFailure | null | undefined)?.response?.data
  return typeof body === 'object' && body !== null ? (body as ApiError) : undefined
}

export function failureStatus(error: unknown): number | undefined {
  return (error as RequestFailure | null | undefined)?.response?.status
}

/** The text to show for a failed request: all validation messages, else the service's message, else the fallback. */
export function apiErrorMessage(error: unknown, fallback = 'An error occurred'): string {
  const body = failureBody(error)
  if (failureStatus(error) === 422 && body?.errors) {
    const messages = Object.values(body.errors).flat()
    if (messages.length) return messages.join(' ')
  }
  return body?.message ?? fallback
}

/** A failure as it may be logged: a request's body and headers can hold a password or a token. */
export class LoggedFailure extends Error {
  readonly status?: number
  readonly address?: string

  constructor(error: unknown) {
    super(error instanceof Error ? error.message : String(error))
    if (error instanceof Error) {
      this.name = error.name
      this.stack = error.stack
    }
    const { response, config } = (error ?? {}) as RequestFailure
    if (response?.status) this.status = response.status
    if (config?.url) this.address = withoutSecrets(config.url)
  }
}

/** Logs a failure, which also reports it to the service. Every store and screen logs its failures here. */
export function logFailure(error: unknown, label?: string): void {
  const failure = new LoggedFailure(error)
  if (label === undefined) console.error(failure)
  else console.error(label, failure)
}

/** An answer that arrived and says `success: false`. It is read like a failed request: its body holds the message. */
class RefusedAnswer extends Error {
  readonly response: { data: ApiError }

  constructor(body: ApiError) {
    super(body.message || 'The service refused the request')
    this.name = 'RefusedAnswer'
    this.response = { data: body }
  }
}

/** The answer body, unless it says that the request did not succeed: then that is thrown as the failure it is. */
export function accepted<T>(body: T): T {
  const answer = body as (ApiError & { success?: unknown }) | null | undefined
  if (answer?.success === false) throw new RefusedAnswer(answer)
  return body
}
