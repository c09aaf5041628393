import { apiErrorMessage } from '@/shared/answers/failures'
import type { LoadContext } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'

/** Tells why a load failed, unless nobody waits for it any more. Returns the error for the caller to throw. */
export function reportFailure(
  { isWanted }: LoadContext,
  type: 'negative' | 'warning',
  text: string,
  { timeout = 2000, error = new Error(text) }: { timeout?: number; error?: unknown } = {},
): unknown {
  if (isWanted()) notify(type, text, { timeout })
  return error
}

/** Loads what the service says of itself. `failed` is the notice for a failure without a reason. */
export async function fetchServiceReport<Report>(
  ask: () => Promise<Report>,
  context: LoadContext,
  failed: string,
): Promise<Report> {
  if (!useAuthStore().accessToken) throw reportFailure(context, 'negative', 'Authentication required')
  try {
    return await ask()
  } catch (error) {
    throw reportFailure(context, 'negative', apiErrorMessage(error, failed), { timeout: 3000, error })
  }
}
