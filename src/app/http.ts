import { promiseTimeout } from '@vueuse/core'
import axios, {
  AxiosError,
  AxiosHeaders,
  type AxiosAdapter,
  type AxiosRequestConfig,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios'
import { ServiceFailure, accepted } from '@/shared/answers/failures'
import { readAnswer } from '@/shared/answers/readAnswer'
import { DEPARTURE, isDeparting } from '@/shared/page/departure'
import { tellOnceOnly } from '@/shared/steps/onceOnlySteps'
import type { ApiError } from '@/types/api'
import { serviceAddress } from './config'
import { earlyAnswer } from './earlyRequests'
import { TOKEN_KEY, bearer } from './sessionToken'

declare module 'axios' {
  interface AxiosRequestConfig {
    /** Lets a refusal (`success: false`) through as an answer, for the few callers that read it themselves. */
    takesRefusal?: boolean
    /** Leaves the answer as it came, for screens that show just that. */
    isVerbatim?: boolean
    /** Marks the request of a step that must not happen twice. */
    isOnceOnly?: boolean
    /**
     * The failure concerns the caller alone: a 401 signs nobody out, and an answer without a reason reads as "An error
     * occurred".
     */
    keepsSession?: boolean
    /** The answer brings another session. The service ends the present one first, and refuses it from then on. */
    bringsSession?: boolean
  }
}

/** Storage key of the path to return to after signing in. */
export const REDIRECT_KEY = 'auth_redirect_path'

/**
 * After how many milliseconds an unanswered request has failed. A caller that may take longer sets its own `timeout`.
 */
const TIMEOUT = 30_000
/** Like `TIMEOUT`, for requests that carry files. */
const UPLOAD_TIMEOUT = 5 * 60_000

const sendOut = axios.getAdapter(axios.defaults.adapter)

/** Takes the answer to a request that was already sent while the client loaded, and sends any other request. */
const sendUnlessSent: AxiosAdapter = async (config) => {
  const data = await earlyAnswer(config)
  return data === undefined
    ? sendOut(config)
    : { data, status: 200, statusText: '', headers: new AxiosHeaders(), config }
}

/**
 * Tells whether an answer is a web page. The service never sends one: it comes from a proxy, or is the sign-in page of
 * a public network.
 */
const isPage = (body: unknown) => typeof body === 'string' && /^\s*<(!doctype|html)\b/i.test(body)

const tokenIn = (header: unknown) => (typeof header === 'string' && header.startsWith('Bearer ') ? header.slice(7) : '')

const holdsFiles = (body: unknown) =>
  body instanceof FormData && [...body.values()].some((value) => value instanceof File)

/** Gives a request the stored token as it leaves, unless it has one of its own, and more time if it carries files. */
function prepared(config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  if (config.timeout === TIMEOUT && holdsFiles(config.data)) config.timeout = UPLOAD_TIMEOUT
  const token = localStorage.getItem(TOKEN_KEY)
  if (token && !config.headers.get('Authorization')) config.headers.set('Authorization', bearer(token))
  return config
}

/** Turns an error into one whose message is the service's own, or else says what became of the request. */
function toFailure(error: unknown, isOutdated = false): Error {
  if (!axios.isAxiosError<ApiError | string | null>(error))
    return error instanceof Error ? error : new Error(String(error))
  const { response, config, code } = error
  const timedOut = code === 'ECONNABORTED' || code === 'ETIMEDOUT'
  const body = typeof response?.data === 'object' ? (response.data ?? undefined) : undefined
  const own = timedOut ? 'The service did not answer in time' : error.message
  const unexplained = config?.keepsSession && response?.data ? 'An error occurred' : own
  const message = textOf(body?.message) || unexplained
  return new ServiceFailure(message, {
    status: response?.status,
    body,
    address: config?.url,
    timedOut,
    isOnceOnly: config?.isOnceOnly,
    isOutdated,
  })
}

function textOf(message: unknown): string {
  if (message === undefined || message === null) return ''
  return typeof message === 'string' ? message : JSON.stringify(message)
}

const BROKEN_OFF = 'Request aborted'

/**
 * Tells whether the browser itself broke a request off. Firefox does so before it leaves a page, and tells the page,
 * where others say nothing.
 */
const isBrokenOff = (error: unknown) => axios.isAxiosError(error) && error.message === BROKEN_OFF

/** Refuses an answer that Firefox broke off while it arrived: it comes as an empty text with a good status. */
function whole(answer: AxiosResponse<unknown>): AxiosResponse<unknown> {
  if (answer.data !== '' || answer.status === 204 || !isDeparting()) return answer
  throw new AxiosError(BROKEN_OFF, AxiosError.ECONNABORTED, answer.config)
}

interface SignedOutHandling {
  /** Returns the address of the screen shown now, with its query. */
  location: () => string
  signOut: (returnTo: string) => void
}

let signedOutHandling: SignedOutHandling | undefined

/** Sets what happens once the service no longer accepts the session. */
export function handleSignedOut(handling: SignedOutHandling): void {
  signedOutHandling = handling
}

/**
 * Name of the lock that is held, in whichever tab, while a request brings another session. A page without a secure
 * connection has no locks.
 */
const HANDOVER = 'session handover'
/** How many milliseconds other tabs may take to learn of a new session. */
const SPREAD = 200

/** Lets all tabs wait with what follows a refused session, until the answer that replaces it has been taken in. */
function announceHandover(answer: Promise<unknown>): void {
  void navigator.locks?.request(HANDOVER, async () => {
    await Promise.allSettled([answer])
    await promiseTimeout(SPREAD)
  })
}

/** Waits while another session is on its way, but no longer than for an answer: the tab that asked may be suspended. */
export async function handoverEnded(): Promise<void> {
  const signal = AbortSignal.timeout(TIMEOUT)
  await navigator.locks?.request(HANDOVER, { signal, mode: 'shared' }, () => undefined).catch(() => undefined)
}

/** Whether the service refuses a request's token. To callers that keep the session, a 401 tells something else. */
const isSessionRefused = (error: unknown): error is AxiosError =>
  axios.isAxiosError(error) && error.response?.status === 401 && !error.config?.keepsSession

/** Ends the session that the service has refused, except on the screens for signing in and out. */
function endSession({ config }: AxiosError): void {
  if (!signedOutHandling) return
  const shown = signedOutHandling.location()
  const onTheWay = shown.startsWith('/login') || shown === '/logout' || config?.url?.includes('/login')
  if (!onTheWay) signedOutHandling.signOut(shown)
}

/**
 * Tells whether a request left with the present token, which may have been replaced since. A token that another tab has
 * removed from the storage still counts, as this page still holds it.
 */
function isPresentSession(error: AxiosError): boolean {
  const held = localStorage.getItem(TOKEN_KEY) ?? tokenIn(http.defaults.headers.common.Authorization)
  return tokenIn(error.config?.headers.get('Authorization')) === held
}

/**
 * Every request to the service goes through this client, by `remoteCall` or `pathCall`. Its failures are
 * `ServiceFailure`s.
 */
export const http = axios.create({
  adapter: sendUnlessSent,
  timeout: TIMEOUT,
  withCredentials: true,
  withXSRFToken: true,
})
http.interceptors.request.use(prepared)
http.interceptors.response.use(whole)
http.interceptors.response.use(
  (answer) => {
    const { url: address, takesRefusal, isVerbatim, isOnceOnly } = answer.config
    if (isPage(answer.data))
      throw new ServiceFailure('Another page answered in place of the service', { address, isOnceOnly })
    if (!isVerbatim) readAnswer(answer.data)
    // Otherwise a refusal with a good status would read as an empty list, or as a change that was made.
    if (!takesRefusal) accepted<unknown>(answer.data)
    return answer
  },
  async (error: unknown) => {
    // A page that is being left neither shows nor reports a failure. One that stays does, a little later.
    if (isBrokenOff(error)) await promiseTimeout(DEPARTURE)
    if (!isSessionRefused(error)) throw toFailure(error)
    if (!error.config?.bringsSession) await handoverEnded()
    const isPresent = isPresentSession(error)
    if (isPresent) endSession(error)
    throw toFailure(error, !isPresent)
  },
)

/** Sends a request. If it must not happen twice, that is noted first, since its answer may never arrive. */
export function send<Answer>(config: AxiosRequestConfig): Promise<AxiosResponse<Answer>> {
  if (config.isOnceOnly) tellOnceOnly()
  const answer = http.request<Answer>(config)
  if (config.bringsSession) announceHandover(answer)
  return answer
}

let isCsrfCookieHeld = false

/** Tells whether this page has been given the anti-forgery cookies. */
export const hasCsrfCookie = () => isCsrfCookieHeld

/** Asks for the anti-forgery cookies that later requests carry. */
export async function getCsrfCookie(timeout = TIMEOUT): Promise<void> {
  await http.get<unknown>(serviceAddress('/sanctum/csrf-cookie'), { timeout, keepsSession: true })
  isCsrfCookieHeld = true
}
