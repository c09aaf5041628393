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

/** One visit to an outside page in the in-app browser. What it hears after its end concerns nobody. */
interface Flow {
  isAuthenticating: boolean
  receivedCallback: boolean
  /** How to remove each listener that the flow registered, in their order. */
  cleanupHandlers: (() => unknown)[]
}

/** An app that comes back to the front gets its link a moment later, if there is one. */
const RETURN_GRACE = 1500
const RETURN_KEYS = ['google_exchange', 'google_error', 'upstox_success', 'upstox_error']

let current: Flow | null = null
/** Nobody waits for its return any more, but that may still come, until another visit begins. */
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
      // A listener that can't be removed is deaf all the same: its flow has ended.
    }
  }
}

/** The parameters of a link that ends a flow; nothing for any other link. */
function returnParameters(address: string): Parameters | undefined {
  if (!RETURN_KEYS.some((key) => address.includes(key))) return undefined
  if (URL.canParse(address)) return Object.fromEntries(new URL(address).searchParams)
  const pairs = (address.split('?')[1] ?? '').split('&').map((pair) => pair.split('='))
  return Object.fromEntries(pairs.flatMap(([key, value]) => (key && value ? [[decoded(key), decoded(value)]] : [])))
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
  /** Whether a success still counts after the visit was given up. Without it, that is for others to follow. */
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

    /** A flow can end while its listeners are still being registered. */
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
        // The root component hears of the same link, maybe later than this: the claim outlasts the flow.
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
 * Lets a broker grant or renew access from the phone app. `url` is the service's own address for it. `onError` returns how
 * to take its notice away: the success may still come.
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
