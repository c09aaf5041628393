import { messageOf } from '@/shared/answers/failures'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { endVisit, noteVisit } from '@/shared/outside/ownVisits'
import { isNativeApp } from '@/shared/page/nativeApp'
import type { AuthAnswer } from '@/types/session'
import { oauthOrigin } from './config'
import { awaitGoogleReturn } from './googleReturn'
import { getCsrfCookie } from './http'
import { pathCall } from './pathCall'
import { resultOf } from './remoteCall'

type Parameters = Record<string, string>

/** One visit to an outside page in the in-app browser. Its listeners ignore everything after its end. */
interface Flow {
  isAuthenticating: boolean
  receivedCallback: boolean
  /** Functions that remove the flow's listeners, in the order of their registration. */
  cleanupHandlers: (() => unknown)[]
}

/** How many milliseconds to wait for a link after the app has come back to the front. */
const RETURN_GRACE = 1500
const RETURN_KEYS = ['google_exchange', 'google_error', 'upstox_success', 'upstox_error']

let current: Flow | null = null
/** The last flow that nobody waits for any more. Its success may still arrive, until another visit begins. */
let givenUp: Flow | null = null

async function endFlow(flow: Flow): Promise<void> {
  if (current === flow) current = null
  if (givenUp === flow) givenUp = null
  flow.isAuthenticating = false
  flow.receivedCallback = false
  for (const cleanup of flow.cleanupHandlers.splice(0)) {
    try {
      await cleanup()
    } catch {
      // A listener that can't be removed does no harm: it ignores everything, since its flow has ended.
    }
  }
}

/** Returns the parameters of a link that ends a flow, and undefined for any other link. */
function returnParameters(address: string): Parameters | undefined {
  if (!RETURN_KEYS.some((key) => address.includes(key))) return undefined
  if (URL.canParse(address)) return Object.fromEntries(new URL(address).searchParams)
  const parameters: Parameters = {}
  const query = address.split('?')[1] ?? ''
  for (const pair of query.split('&')) {
    const [key, value] = pair.split('=')
    if (key && value) parameters[decoded(key)] = decoded(value)
  }
  return parameters
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

interface Visit {
  address: string
  errorKey: 'google_error' | 'upstox_error'
  hasSucceeded: (parameters: Parameters) => boolean
  onSuccess: (parameters: Parameters) => unknown
  onError: (message: string) => void
  /**
   * Tells whether a success still counts after the visit was given up. Without this function a late return is left to
   * other listeners.
   */
  countsLate?: () => boolean
}

/** Opens a page in the in-app browser and waits for the link that leads back. One visit at a time. */
async function visit({ address, errorKey, hasSucceeded, onSuccess, onError, countsLate }: Visit): Promise<void> {
  if (current) return onError('Authentication already in progress')
  if (!isNativeApp()) return onError('Mobile authentication is not available')

  if (givenUp) void endFlow(givenUp)
  const flow: Flow = { isAuthenticating: true, receivedCallback: false, cleanupHandlers: [] }
  current = flow
  const isSameSession = sessionGuard()
  const releaseReturn = awaitGoogleReturn()
  const isWaiting = () => flow.isAuthenticating && !flow.receivedCallback
  const isLateSuccess = (parameters: Parameters) =>
    givenUp === flow && !parameters[errorKey] && hasSucceeded(parameters) && isSameSession() && countsLate?.()

  async function fail(message: string): Promise<void> {
    await endFlow(flow)
    releaseReturn()
    onError(message)
  }

  async function giveUp(message: string): Promise<void> {
    if (!countsLate) return fail(message)
    flow.isAuthenticating = false
    current = null
    givenUp = flow
    releaseReturn()
    onError(message)
  }

  try {
    const { Capacitor } = await import('@capacitor/core')
    if (!Capacitor.isPluginAvailable('Browser')) return await fail('Mobile authentication is not available')
    if (!Capacitor.isPluginAvailable('App')) return await fail('The phone bridge plug-ins are not available')
    const [{ App }, { Browser }] = await Promise.all([import('@capacitor/app'), import('@capacitor/browser')])

    /**
     * Keeps a listener with its flow, or removes it at once: the flow may end while its listeners are being registered.
     */
    async function keep(registration: Promise<{ remove: () => Promise<void> }>): Promise<void> {
      const listener = await registration
      if (current === flow) flow.cleanupHandlers.push(() => listener.remove())
      else await listener.remove()
    }

    async function handleReturn(parameters: Parameters): Promise<void> {
      const error = parameters[errorKey]
      const succeeded = !error && hasSucceeded(parameters)
      if (succeeded) await Browser.close().catch(() => undefined)
      await endFlow(flow)
      if (error) onError(error)
      else if (succeeded) await onSuccess(parameters)
    }

    await keep(
      App.addListener('appUrlOpen', ({ url }) => {
        const parameters = returnParameters(url)
        if (!parameters || !(isWaiting() || isLateSuccess(parameters))) return
        flow.receivedCallback = true
        // The root component hears of the same link, maybe later than this listener, so the claim is given back only
        // once the return has been dealt with.
        void handleReturn(parameters).finally(releaseReturn)
      }),
    )
    await keep(
      Browser.addListener('browserFinished', () => {
        if (isWaiting()) void giveUp('Authentication was cancelled')
      }),
    )
    await keep(
      App.addListener('resume', () => {
        setTimeout(() => {
          if (isWaiting()) void giveUp('Authentication was interrupted. Please try again.')
        }, RETURN_GRACE)
      }),
    )
    await Browser.open({ url: address, presentationStyle: 'popover' })
  } catch (failure) {
    if (isWaiting()) await fail(messageOf(failure, 'Failed to start authentication'))
  }
}

/** Signs in with Google from the phone app. The caller stores the session that `onSuccess` brings. */
export async function startGoogleAuth(
  returnTo: 'login' | 'signup',
  onSuccess: (answer: AuthAnswer) => void,
  onError: (message: string) => void,
): Promise<void> {
  await visit({
    address: `${oauthOrigin()}/auth/google?return_to=${returnTo}&mobile_app=true`,
    errorKey: 'google_error',
    hasSucceeded: ({ google_exchange }) => google_exchange?.length === 64,
    onSuccess: async ({ google_exchange }) => {
      let answer: AuthAnswer | null
      try {
        await getCsrfCookie()
        const body = { exchange_token: google_exchange }
        answer = resultOf(await pathCall('POST /auth/google/exchange', { body, keepsSession: true }))
      } catch (failure) {
        return onError(messageOf(failure, 'Google authentication failed'))
      }
      if (answer) onSuccess(answer)
      else onError('Failed to complete Google authentication')
    },
    onError,
  })
}

/**
 * Lets a broker grant or renew access from the phone app. `url` is the service's own address for it. `onError` returns
 * a function that takes its notice away, since the success may still come.
 */
export async function startBrokerAuth(
  url: string,
  onSuccess: () => void,
  onError: (message: string) => () => void,
): Promise<void> {
  let takeBack: (() => void) | undefined
  noteVisit('broker')
  await visit({
    address: `${url}${url.includes('?') ? '&' : '?'}mobile_app=true`,
    errorKey: 'upstox_error',
    hasSucceeded: ({ upstox_success }) => upstox_success === '1',
    onSuccess: () => {
      takeBack?.()
      onSuccess()
    },
    onError: (message) => {
      takeBack = onError(message)
    },
    countsLate: () => endVisit('broker'),
  })
}
