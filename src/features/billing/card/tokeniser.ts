import { promiseTimeout } from '@vueuse/core'
import { messageOf } from '@/shared/answers/failures'
import { buildSettings } from '@/shared/buildSettings'
import { cleanCard, withoutCard, type Card } from './card'

/** The object that `createCardTokeniser` returns. The payment provider's script puts that function on the page. */
interface CardTokeniser {
  tokenise: (card: Card) => Promise<TokenisedCard>
  /** Names the company that stores the card. */
  vaultProvider?: () => string | null | undefined
  createToken: (card: TokenisedCard, vaultProvider: string) => Promise<string>
}

interface TokenisedCard {
  /** Whether the card's bank wants the payer to confirm the payment. */
  authentication?: CardAuthentication | null
}

export interface CardAuthentication {
  scaRequired?: boolean
}

type Environment = 'production' | 'development'

declare global {
  interface Window {
    createCardTokeniser?: (environment: Environment) => Partial<CardTokeniser>
  }
}

/** A token that the service charges in place of the card. */
export interface CardToken {
  token: string
  authentication?: CardAuthentication | null
}

const USUAL_VAULT = 'basistheory'
const TIMEOUT = 30_000

const unavailable = () => new Error('Payment SDK is unavailable. Please try again later.')

const inTime = <T>(step: Promise<T>): Promise<T> =>
  Promise.race([
    step,
    promiseTimeout(TIMEOUT).then(() => {
      throw unavailable()
    }),
  ])

function addToPage(element: HTMLScriptElement | HTMLLinkElement): Promise<void> {
  return new Promise((resolve, reject) => {
    element.onload = () => resolve()
    element.onerror = () => {
      element.remove()
      reject(unavailable())
    }
    document.head.append(element)
  })
}

/**
 * Loads the tokeniser's script, which sees cards as they are typed. A script from another host runs only if it has the
 * digest that the build names.
 */
async function loadTokeniser(): Promise<void> {
  const { url, integrity, stylesheet } = buildSettings.cardTokeniser
  const isOwn = url && new URL(url, window.location.href).origin === window.location.origin
  if (!isOwn && !integrity) throw unavailable()
  if (stylesheet) {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: stylesheet })
    // Payments work without the stylesheet, too.
    addToPage(link).catch(() => undefined)
  }
  const script = Object.assign(document.createElement('script'), { src: url, crossOrigin: 'anonymous', integrity })
  await inTime(addToPage(script))
}

/** Turns a card into a token that pays once. A failure's text never quotes the card. */
export async function tokenise(card: Card, environment: Environment): Promise<CardToken> {
  if (!window.createCardTokeniser) await loadTokeniser()
  try {
    const tokeniser = window.createCardTokeniser?.(environment)
    if (!tokeniser?.tokenise || !tokeniser.createToken) throw unavailable()
    const tokenised = await inTime(tokeniser.tokenise(cleanCard(card)))
    const vault = tokeniser.vaultProvider?.() || USUAL_VAULT
    const token = await inTime(tokeniser.createToken(tokenised, vault))
    return { token, authentication: tokenised.authentication }
  } catch (error) {
    throw new Error(withoutCard(messageOf(error, ''), card))
  }
}
