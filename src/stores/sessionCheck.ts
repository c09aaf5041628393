import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { getCsrfCookie } from '@/app/http'
import { pathCall } from '@/app/pathCall'
import { resultOf } from '@/app/remoteCall'
import { bearer } from '@/app/sessionToken'
import { isUser } from '@/shared/answers/accountAnswers'
import { ServiceFailure } from '@/shared/answers/failures'
import type { SessionUser } from '@/types/session'

/**
 * How many milliseconds the first tries wait for an answer. Further ones wait for `LONGEST`, since a slow service must
 * sign nobody out.
 */
const PATIENCE = [3000, 5000, 10_000]
const LONGEST = 30_000
const PAUSE = 2000

/** Whether a token can't be checked because the service is out of reach. The page says so meanwhile. */
export const isServiceSilent = ref(false)

async function ask(token: string, timeout: number): Promise<SessionUser> {
  const headers = { Authorization: bearer(token) }
  const data = resultOf<unknown>(await pathCall('GET /user', { headers, timeout, keepsSession: true }))
  if (typeof data === 'string') throw new ServiceFailure('Another page answered in place of the service')
  if (!isUser(data)) throw new Error('Invalid user response')
  return data
}

/**
 * Tells whether the service itself has turned a token down. Silence, a gateway's page or "too many requests" say
 * nothing about the token.
 */
function isRefusal(error: unknown): boolean {
  if (!(error instanceof ServiceFailure)) return true
  const { status = 0, body } = error
  return status === 401 || (body !== undefined && status < 500 && status !== 429)
}

/**
 * Asks the service whose token this is. A service that can't be reached is asked until it answers, for as long as
 * `isWanted` holds. A refusal is thrown.
 */
export async function fetchSessionUser(token: string, isWanted: () => boolean): Promise<SessionUser | undefined> {
  let isPrepared = false
  try {
    for (let tries = 0; isWanted(); tries++) {
      const patience = PATIENCE[tries] ?? LONGEST
      let isSlow = false
      let isHeard = false
      try {
        if (!isPrepared) await getCsrfCookie(patience)
        isHeard = !isPrepared
        isPrepared = true
        return await ask(token, patience)
      } catch (error) {
        if (isRefusal(error)) throw error
        isSlow = error instanceof ServiceFailure && error.timedOut
      }
      // A service that lets only the first try wait, or has answered half of this one, may just be slow.
      isServiceSilent.value = !isSlow || (tries > 0 && !isHeard)
      if (!isSlow) await promiseTimeout(PAUSE)
    }
    return undefined
  } finally {
    isServiceSilent.value = false
  }
}
