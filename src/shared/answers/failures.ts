import { withoutSecrets } from '@/shared/page/secrets'
import type { ApiError } from '@/types/api'

interface FailureFacts {
  /** None when no answer came. */
  status?: number
  /** What the service said of it. */
  body?: ApiError
  address?: string
  timedOut?: boolean
  /** What the request does must not happen twice: it charges, trades, reaches many people. */
  isOnceOnly?: boolean
}

/**
 * A request that failed, by whichever client it left. It holds nothing of what was sent, so that it may be logged as it
 * is. A refusal that came with a good status is one too.
 */
export class ServiceFailure extends Error {
  override readonly name = 'ServiceFailure'
  readonly status?: number
  readonly body?: ApiError
  readonly address?: string
  readonly timedOut: boolean
  readonly isOnceOnly: boolean

  constructor(message: string, { status, body, address, timedOut = false, isOnceOnly = false }: FailureFacts = {}) {
    super(message)
    this.status = status
    this.body = body
    this.timedOut = timedOut
    this.isOnceOnly = isOnceOnly
    if (address) this.address = withoutSecrets(address)
  }
}

/** The body of the service's answer to a failed request, or nothing when there was none. */
export const failureBody = (error: unknown): ApiError | undefined =>
  error instanceof ServiceFailure ? error.body : undefined

export const failureStatus = (error: unknown): number | undefined =>
  error instanceof ServiceFailure ? error.status : undefined

/** Answers of something on the way that gave up waiting for the service. */
const LOST = [502, 504, 520, 522, 524]

/** Whether the service may have done what it was asked for all the same: no answer of its own came back. */
export function hasUnknownOutcome(error: unknown): boolean {
  if (!(error instanceof ServiceFailure)) return false
  const { status, body, isOnceOnly } = error
  if (status === undefined) return true
  if (body?.success === false || body?.error) return false
  // One that broke may have done it before, unless it says what kept it from that.
  return LOST.includes(status) || (isOnceOnly ? status >= 500 : status === 500 && !said(body?.message))
}

/** The service's own word for "something broke" names nothing: the fallback tells at least what failed. */
const said = (message?: string) => (message === 'Server Error' ? undefined : message)

/** The text to show for a failed request: all validation messages, else the service's message, else the fallback. */
export function apiErrorMessage(error: unknown, fallback = 'An error occurred'): string {
  const body = failureBody(error)
  if (failureStatus(error) === 422 && body?.errors) {
    const messages = Object.values(body.errors).flat()
    if (messages.length) return messages.join(' ')
  }
  return said(body?.message) || fallback
}

/** What the engine throws: a fault of the client, whose words say nothing to those who use it. */
const FAULTS = [TypeError, RangeError, ReferenceError, SyntaxError, DOMException]

/** The failure's own message: the service's where it gave one, else what became of the request. */
export function messageOf(error: unknown, fallback: string): string {
  if (!(error instanceof Error) || FAULTS.some((Fault) => error instanceof Fault)) return fallback
  return said(error.message) || fallback
}

/** As `apiErrorMessage`, but of several validation messages the first alone. */
export function firstErrorMessage(error: unknown, fallback: string): string {
  const { errors, message } = failureBody(error) ?? {}
  const messages = Object.values(errors ?? {})[0] ?? []
  return messages.length ? messages[0] || fallback : said(message) || fallback
}

/** Logs a failure, which also reports it to the service. Every store and screen logs its failures here. */
export function logFailure(error: unknown, label?: string): void {
  const failure = error instanceof Error ? error : new Error(String(error))
  if (label === undefined) console.error(failure)
  else console.error(label, failure)
}

/** The answer body, unless it says that the request did not succeed: then that is thrown as the failure it is. */
export function accepted<T>(body: T): T {
  const answer = body as (ApiError & { success?: unknown }) | null | undefined
  if (answer?.success === false) {
    throw new ServiceFailure(answer.message || 'The service refused the request', { status: 200, body: answer })
  }
  return body
}
