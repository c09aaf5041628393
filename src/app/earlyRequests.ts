import axios, { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { hasChanged } from '@/shared/loads/sharedAnswers'

/** A request that was sent while the client still loaded. */
export interface EarlyRequest {
  address: string
  /** The body as it is sent. A request without one only reads. */
  body?: string
  authorization: string
  /** The service's answer, or undefined if the request failed: it then counts as never sent. */
  answer: Promise<string | undefined>
  /** When the answer came, in milliseconds since the page began to load. */
  answeredAt?: number
}

declare global {
  interface Window {
    earlyRequests?: EarlyRequest[]
    /** Settles once the opening has shown all that it will. */
    openingShown?: Promise<unknown>
    /** Starts the client, whose first part `load` brings. */
    startClient?: (load: () => Promise<unknown>) => unknown
  }
}

/** For how many milliseconds an early answer may be used. */
const LATEST = 15_000

const isOld = ({ answeredAt = Infinity }: EarlyRequest) => performance.now() - answeredAt >= LATEST

/**
 * Returns the answer to a request that was sent early, unless something may have changed since. Each answer is used
 * once. A caller whose time runs out first gets the usual failure, and the answer is kept for its next try.
 */
export async function earlyAnswer(config: InternalAxiosRequestConfig): Promise<string | undefined> {
  const { earlyRequests = [] } = window
  const address = axios.getUri(config)
  const authorization = config.headers.get('Authorization')
  const place = earlyRequests.findIndex(
    (early) => early.address === address && early.body === config.data && early.authorization === authorization,
  )
  if (place < 0) return undefined
  const [found] = earlyRequests.splice(place, 1)
  if (!found || isOld(found) || hasChanged()) return undefined
  const timeUp = new Promise<never>((_, fail) => setTimeout(fail, config.timeout))
  try {
    return await Promise.race([found.answer, timeUp])
  } catch {
    earlyRequests.push(found)
    throw new AxiosError('No answer in time', AxiosError.ECONNABORTED, config)
  }
}
