import { withoutSecrets } from '@/shared/page/secrets'
import type { ApiError } from '@/types/api'

interface FailureFacts {
  /** Undefined when no answer came. */
  status?: number
  /** The body of the service's answer. */
  body?: ApiError
  address?: string
  timedOut?: boolean
  /** Whether the request must not happen twice, as one that charges, trades or reaches many people. */
  isOnceOnly?: boolean
  /** Whether the service has refused a session that is no longer the page's own. */
  isOutdated?: boolean
}

/**
 * A request that failed, or that the service refused with a good status. The failure holds nothing of what was sent, so
 * that it may be logged as it is.
 */
export class ServiceFailure extends Error {
  override readonly name = 'ServiceFailure'
  readonly status?: number
  readonly body?: ApiError
  readonly address?: string
  readonly timedOut: boolean
  readonly isOnceOnly: boolean
  readonly isOutdated: boolean

  constructor(message: string, facts: FailureFacts = {}) {
    super(message)
    const { status, body, address, timedOut = false, isOnceOnly = false, isOutdated = false } = facts
    this.status = status
    this.body = body
    this.timedOut = timedOut
    this.isOnceOnly = isOnceOnly
    this.isOutdated = isOutdated
    if (address) this.address = withoutSecrets(address)
  }
}

/** The body of the service's answer to a failed request, or nothing when there was none. */
export const failureBody = (error: unknown): ApiError | undefined =>
  error instanceof ServiceFailure ? error.body : undefined

export const failureStatus = (error: unknown): number | undefined =>
  error instanceof ServiceFailure ? error.status : undefined

/** Statuses by which a proxy on the way tells that it gave up waiting for the service. */
const LOST = [502, 504, 520, 522, 524]

/** Whether the service may have carried out the request all the same, since no answer of its own came back. */
export function hasUnknownOutcome(error: unknown): boolean {
  if (!(error instanceof ServiceFailure)) return false
  const { status, body, isOnceOnly } = error
  if (status === undefined) return true
  if (body?.success === false || body?.error) return false
  if (LOST.includes(status)) return true
  // A service that broke may have carried out the request first. If doing it twice harms nobody, a message from the
  // service is taken for the reason why it did not.
  return isOnceOnly ? status >= 500 : status === 500 && !said(body?.message)
}

/** The service's message, unless it is the one for any fault: the caller's fallback at least tells what failed. */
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

/**
 * Gives a failure one text, whatever the service says of it, as an option of `useAction` or `useLoad`. A text without
 * `always` is only shown where the service gives no reason.
 */
export const always = (text: string) => (): string => text

/**
 * Errors that the browser's engine throws. They come from a fault of the client, and their texts tell users nothing.
 */
const FAULTS = [TypeError, RangeError, ReferenceError, SyntaxError, DOMException]

/** The message of the failure itself. The fallback takes the place of texts that tell users nothing. */
export function messageOf(error: unknown, fallback: string): string {
  if (!(error instanceof Error) || FAULTS.some((Fault) => error instanceof Fault)) return fallback
  return said(error.message) || fallback
}

/** Like `apiErrorMessage`, but with only the first of several validation messages. */
export function firstErrorMessage(error: unknown, fallback: string): string {
  const { errors, message } = failureBody(error) ?? {}
  const messages = Object.values(errors ?? {})[0] ?? []
  const text = messages.length ? messages[0] : said(message)
  return text || fallback
}

/**
 * Logs a failure, which also reports it to the service. Every store and screen logs its failures here. It is no fault
 * that the service refuses what a page still asks in a session that has ended.
 */
export function logFailure(error: unknown, label?: string): void {
  if (error instanceof ServiceFailure && error.isOutdated) return
  const failure = error instanceof Error ? error : new Error(String(error))
  if (label === undefined) console.error(failure)
  else console.error(label, failure)
}

/** Awaits a request. Its failure is logged and thrown on. */
export async function logged<Answer>(request: Promise<Answer>, label?: string): Promise<Answer> {
  try {
    return await request
  } catch (error) {
    logFailure(error, label)
    throw error
  }
}

/** Returns the answer's body. A body that says `success: false` is thrown as a failure. */
export function accepted<T>(body: T): T {
  const answer = body as (ApiError & { success?: unknown }) | null | undefined
  if (answer?.success === false) {
    throw new ServiceFailure(answer.message || 'The service refused the request', { status: 200, body: answer })
  }
  return body
}
