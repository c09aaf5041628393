import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { accepted, apiErrorMessage } from '@/shared/failures'
import { notify } from '@/shared/notify'
import type { LoadContext } from '@/shared/useLoad'
import { useAuthStore } from '@/stores/authStore'

/** Tells why a load failed, unless nobody waits for it any more. To be thrown. */
export function reportFailure(
  { isWanted }: LoadContext,
  type: 'negative' | 'warning',
  text: string,
  { timeout = 2000, error = new Error(text) }: { timeout?: number; error?: unknown } = {},
): unknown {
  if (isWanted()) notify(type, text, { timeout })
  return error
}

/** What the service says of itself. `failed` is what a notice says when it gives no reason for a failure. */
export async function fetchServiceReport<Report>(
  path: string,
  ask: LoadContext,
  { failed, params }: { failed: string; params?: Record<string, unknown> },
): Promise<Report | null> {
  if (!useAuthStore().accessToken) throw reportFailure(ask, 'negative', 'Authentication required')
  try {
    return accepted((await http.get<Report | null>(serviceAddress(path), { params })).data)
  } catch (error) {
    throw reportFailure(ask, 'negative', apiErrorMessage(error, failed), { timeout: 3000, error })
  }
}
