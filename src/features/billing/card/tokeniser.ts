import { promiseTimeout } from '@vueuse/core'
import { messageOf } from '@/shared/answers/failures'
import { buildSettings } from '@/shared/buildSettings'
import { cleanCard, withoutCard, type Card } from './card'

/** What the payment provider's script offers: it puts `createCardTokeniser` on the page. */
interface CardTokeniser {
  tokenise: (card: Card) => Promise<TokenisedCard>
  /** Who keeps the card. */
  vaultProvider?: () => string | null | undefined
  createToken: (card: TokenisedCard, vaultProvider: string) => Promise<string>
}

interface TokenisedCard {
  /** What the card's bank asks for. */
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

/** Stands for a card towards the service. */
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

/** The script sees cards as they are typed. One from elsewhere runs only unchanged, as the build knows it by its digest. */
async function loadTokeniser(): Promise<void> {
  const { url, integrity, stylesheet } = buildSettings.cardTokeniser
  const isOwn = url && new URL(url, window.location.href).origin === window.location.origin
  if (!isOwn && !integrity) throw unavailable()
  if (stylesheet) {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: stylesheet })
    // The card can be paid with all the same.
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
