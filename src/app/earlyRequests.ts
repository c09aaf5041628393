import { hasChanged } from '@/shared/sharedAnswers'

/** A request that left while the client still loaded. */
export interface EarlyRequest {
  address: string
  /** As it is sent; a request without one only reads. */
  body?: string
  authorization: string
  /** What the service answered. None when that was no success: then it counts as never sent. */
  answer: Promise<string | undefined>
}

declare global {
  interface Window {
    earlyRequests?: EarlyRequest[]
    /** Settled once the opening shows all that it will. */
    openingShown?: Promise<unknown>
  }
}

/** After so many milliseconds of the page's life its answers are no news any more. */
const LATEST = 15_000

/** The answer to a request, if it has been sent early and nothing may have changed since. Each serves once. */
export async function earlyAnswer(address: string, body: unknown, authorization: unknown): Promise<string | undefined> {
  const { earlyRequests = [] } = window
  const place = earlyRequests.findIndex(
    (early) => early.address === address && early.body === body && early.authorization === authorization,
  )
  const [found] = place < 0 ? [] : earlyRequests.splice(place, 1)
  return performance.now() < LATEST && !hasChanged() ? found?.answer : undefined
}
