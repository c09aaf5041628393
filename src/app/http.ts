import axios, {
  AxiosHeaders,
  type AxiosAdapter,
  type AxiosError,
  type AxiosRequestConfig,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios'
import { ServiceFailure, accepted } from '@/shared/answers/failures'
import { readAnswer } from '@/shared/answers/readAnswer'
import { tellOnceOnly } from '@/shared/steps/onceOnlySteps'
import type { ApiError } from '@/types/api'
import { serviceAddress } from './config'
import { earlyAnswer } from './earlyRequests'
import { TOKEN_KEY, bearer } from './sessionToken'

declare module 'axios' {
  interface AxiosRequestConfig {
    /** For the few callers to whom a refusal is an answer as well. */
    takesRefusal?: boolean
    /** The step that this request takes must not happen twice. */
    isOnceOnly?: boolean
    /**
     * Its failure is told where it was asked for, and nowhere else: a 401 turns down this one request and signs nobody
     * out, and an answer without a reason reads as "An error occurred".
     */
    keepsSession?: boolean
  }
}

/** The path to return to after signing in. */
export const REDIRECT_KEY = 'auth_redirect_path'

/** Without an answer after this long a request has failed. A caller that may take longer says so by its own `timeout`. */
const TIMEOUT = 30_000
/** Files take longer than words. */
const UPLOAD_TIMEOUT = 5 * 60_000

const sendOut = axios.getAdapter(axios.defaults.adapter)

/** Requests that were sent while the client loaded aren't sent again. */
const sendUnlessSent: AxiosAdapter = async (config) => {
  const data = await earlyAnswer(config)
  return data === undefined
    ? sendOut(config)
    : { data, status: 200, statusText: '', headers: new AxiosHeaders(), config }
}

/** The service never answers with one: a sign-in page of the network does, or a proxy's. */
const isPage = (body: unknown) => typeof body === 'string' && /^\s*<(!doctype|html)\b/i.test(body)

const tokenIn = (header: unknown) => (typeof header === 'string' && header.startsWith('Bearer ') ? header.slice(7) : '')

const holdsFiles = (body: unknown) =>
  body instanceof FormData && [...body.values()].some((value) => value instanceof File)

/** A request takes the stored token as it leaves, unless it has one of its own. */
function prepared(config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  if (config.timeout === TIMEOUT && holdsFiles(config.data)) config.timeout = UPLOAD_TIMEOUT
  const token = localStorage.getItem(TOKEN_KEY)
  if (token && !config.headers.get('Authorization')) config.headers.set('Authorization', bearer(token))
  return config
}

/** The message tells what the service said, else what became of the request. */
function toFailure(error: unknown): Error {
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
  })
}

function textOf(message: unknown): string {
  if (message === undefined || message === null) return ''
  return typeof message === 'string' ? message : JSON.stringify(message)
}

interface SignedOutHandling {
  /** The route shown now, with its query. */
  location: () => string
  signOut: (returnTo: string) => void
}

let signedOutHandling: SignedOutHandling | undefined

/** Tells the clients what to do once the service no longer takes the session. */
export function handleSignedOut(handling: SignedOutHandling): void {
  signedOutHandling = handling
}

/** A 401 ends the session, except on the ways in and out, and except when it answers a token that is no longer held. */
function endSessionOn401(error: unknown): void {
  if (!signedOutHandling || !axios.isAxiosError(error) || error.config?.keepsSession) return
  if (error.response?.status !== 401 || !isPresentSession(error)) return
  const shown = signedOutHandling.location()
  const onTheWay = shown.startsWith('/login') || shown === '/logout' || error.config?.url?.includes('/login')
  if (!onTheWay) signedOutHandling.signOut(shown)
}

/** The token may have been replaced since the request left. One that another tab has removed is still held here. */
function isPresentSession(error: AxiosError): boolean {
  const held = localStorage.getItem(TOKEN_KEY) ?? tokenIn(http.defaults.headers.common.Authorization)
  return tokenIn(error.config?.headers.get('Authorization')) === held
}

/** Every request to the service leaves by it, through `remoteCall` or `pathCall`. Its failures are `ServiceFailure`s. */
export const http = axios.create({
  adapter: sendUnlessSent,
  timeout: TIMEOUT,
  withCredentials: true,
  withXSRFToken: true,
})
http.interceptors.request.use(prepared)
http.interceptors.response.use(
  (answer) => {
    const { url: address, takesRefusal } = answer.config
    if (isPage(answer.data)) throw new ServiceFailure('Another page answered in place of the service', { address })
    readAnswer(answer.data)
    // Else a refusal with a good status reads as an empty list, or as a change that was made.
    if (!takesRefusal) accepted<unknown>(answer.data)
    return answer
  },
  (error: unknown) => {
    endSessionOn401(error)
    throw toFailure(error)
  },
)

/** Sends a request by it. One that must not happen twice is told of first: nobody may hear the answer. */
export function send<Answer>(config: AxiosRequestConfig): Promise<AxiosResponse<Answer>> {
  if (config.isOnceOnly) tellOnceOnly()
  return http.request<Answer>(config)
}

let isCsrfCookieHeld = false

/** Whether this page has been given the anti-forgery cookies. */
export const hasCsrfCookie = () => isCsrfCookieHeld

/** Asks for the anti-forgery cookies that later requests carry. */
export async function getCsrfCookie(timeout = TIMEOUT): Promise<void> {
  await http.get<unknown>(serviceAddress('/sanctum/csrf-cookie'), { timeout, keepsSession: true })
  isCsrfCookieHeld = true
}
