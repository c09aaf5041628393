import axios, { type AxiosError, type AxiosInstance } from 'axios'
import { serviceAddress } from './config'

export const TOKEN_KEY = 'auth_token'
/** The path to return to after signing in. */
export const REDIRECT_KEY = 'auth_redirect_path'

export const baseAddress = () => serviceAddress('/api')

const client = (baseURL: string) => axios.create({ baseURL, withCredentials: true, withXSRFToken: true })

/** The shared HTTP client: screens and stores call the service through it, mostly by `remoteCall`. */
export const http = client(baseAddress())

/** The same for callers that name paths below the base address. */
export const api = client(baseAddress())

export const bearer = (token: string) => `Bearer ${token}`

const tokenIn = (header: unknown) => (typeof header === 'string' && header.startsWith('Bearer ') ? header.slice(7) : '')

/**
 * Brings a request up to date as it leaves: the present base address, remote calls as POST, the stored token.
 * `replaceBearer` tells whether a bearer header that the caller set gives way to the stored token.
 */
export function prepareRequests(instance: AxiosInstance, { replaceBearer }: { replaceBearer: boolean }): void {
  instance.interceptors.request.use(
    (config) => {
      if (config.baseURL !== undefined && config.baseURL !== '') config.baseURL = baseAddress()
      if (config.method?.toLowerCase() === 'options') config.method = 'post'
      const token = localStorage.getItem(TOKEN_KEY)
      const header = config.headers.get('Authorization')
      const mayReplace = replaceBearer && typeof header === 'string' && header.startsWith('Bearer ')
      if (token && (!header || mayReplace)) config.headers.set('Authorization', bearer(token))
      return config
    },
    (failure: unknown) => Promise.reject(failure instanceof Error ? failure : new Error(textOf(failure))),
  )
}

function textOf(value: unknown): string {
  if (typeof value === 'string') return value
  try {
    return JSON.stringify(value) ?? String(value)
  } catch {
    return 'Unknown request error'
  }
}

interface SignedOutHandling {
  /** The route shown now, with its query. */
  location: () => string
  signOut: (returnTo: string) => void
}

/** A 401 ends the session, except on the ways in and out, and except when it answers a token that is no longer held. */
export function endSessionOn401(instance: AxiosInstance, { location, signOut }: SignedOutHandling): void {
  instance.interceptors.response.use(undefined, (error: AxiosError) => {
    if (error.response?.status === 401 && isPresentSession(error)) {
      const shown = location()
      const onTheWay = shown.startsWith('/login') || shown === '/logout' || error.config?.url?.includes('/login')
      if (!onTheWay) signOut(shown)
    }
    return Promise.reject(error)
  })
}

/** The token may have been replaced since the request left. One that another tab has removed is still held here. */
function isPresentSession(error: AxiosError): boolean {
  const held = localStorage.getItem(TOKEN_KEY) ?? tokenIn(http.defaults.headers.common.Authorization)
  return tokenIn(error.config?.headers.get('Authorization')) === held
}

/** Sets the anti-forgery cookies that later requests carry. */
export const csrfAddress = () => serviceAddress('/sanctum/csrf-cookie')
