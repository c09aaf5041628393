import { promiseTimeout } from '@vueuse/core'
import { apiService } from '@/app/apiService'
import { csrfAddress } from '@/app/http'
import { ServiceFailure } from '@/shared/failures'
import { isRecord } from '@/shared/storedJson'
import type { SessionUser } from '@/types/session'

/** How long each try waits for an answer. The last one is for a slow service, which must sign nobody out. */
const TRIES = [3000, 4000, 5000, 10_000]
const PAUSE = 2000

export const isUser = (value: unknown): value is SessionUser => isRecord(value) && 'id' in value

async function ask(timeout?: number): Promise<SessionUser> {
  const quietly = { skipErrorHandling: true }
  await apiService.fullUrl(csrfAddress(), { timeout }, quietly)
  const { data } = await apiService.get<unknown>('/v1/user', { timeout }, quietly)
  if (typeof data === 'string') throw new ServiceFailure('Another page answered in place of the service')
  if (!isUser(data)) throw new Error('Invalid user response')
  return data
}

/** Only the service's own word turns a token down. Silence, a gateway's page or "too many requests" say nothing of it. */
function isRefusal(error: unknown): boolean {
  if (!(error instanceof ServiceFailure)) return true
  const { status = 0, body } = error
  return status === 401 || status === 403 || (body !== undefined && status < 500 && status !== 429)
}

/** Whose token is held, by the service. A service out of reach is asked for a few seconds, while `isWanted` holds. */
export async function fetchSessionUser(isWanted: () => boolean): Promise<SessionUser> {
  for (let tries = 1; ; tries++) {
    try {
      return await ask(TRIES[tries - 1])
    } catch (error) {
      if (isRefusal(error) || tries === TRIES.length || !isWanted()) throw error
    }
    await promiseTimeout(PAUSE)
  }
}
