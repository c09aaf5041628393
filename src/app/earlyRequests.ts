import axios, { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { hasChanged } from '@/shared/loads/sharedAnswers'

/** A request that left while the client still loaded. */
export interface EarlyRequest {
  address: string
  /** As it is sent; a request without one only reads. */
  body?: string
  authorization: string
  /** What the service answered. None when that was no success: then it counts as never sent. */
  answer: Promise<string | undefined>
  /** When it did, in milliseconds of the page's life. */
  answeredAt?: number
}

declare global {
  interface Window {
    earlyRequests?: EarlyRequest[]
    /** Settled once the opening shows all that it will. */
    openingShown?: Promise<unknown>
    /** Starts the client, whose first part `load` brings. */
    startClient?: (load: () => Promise<unknown>) => unknown
  }
}

/** After so many milliseconds an answer is no news any more. */
const LATEST = 15_000

const isOld = ({ answeredAt = Infinity }: EarlyRequest) => performance.now() - answeredAt >= LATEST

/**
 * The answer to a request, if it has been sent early and nothing may have changed since. Each serves once. A caller whose
 * time is up before it fails, as it would anyway, and leaves it to the next try.
 */
export async function earlyAnswer(config: InternalAxiosRequestConfig): Promise<string | undefined> {
  const { earlyRequests = [] } = window
  const address = axios.getUri(config)
  const authorization = config.headers.get('Authorization')
  const place = earlyRequests.findIndex(
    (early) => early.address === address && early.body === config.data && early.authorization === authorization,
  )
  const [found] = place < 0 ? [] : earlyRequests.splice(place, 1)
  if (!found || isOld(found) || hasChanged()) return undefined
  const timeUp = new Promise<never>((_, fail) => setTimeout(fail, config.timeout))
  try {
    return await Promise.race([found.answer, timeUp])
  } catch {
    earlyRequests.push(found)
    throw new AxiosError('No answer in time', AxiosError.ECONNABORTED, config)
  }
}
