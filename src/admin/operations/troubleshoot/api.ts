import { answerFields } from '@/app/remoteCall'
import { hasUnknownOutcome, messageOf } from '@/shared/failures'
import { UNKNOWN_OUTCOME } from '@/shared/useAction'
import type { TroubleshootResult } from '@/types/troubleshoot'

export const RESOURCE = 'admin/troubleshoot'

/** The client is built, or every program restarted. */
export const PATIENCE = { timeout: 10 * 60_000 }

/** What did not succeed has an answer too, and so has what came back without a result. */
export const resultOf = async (request: Promise<unknown>): Promise<{ result: TroubleshootResult }> => ({
  result: { success: false, ...answerFields<TroubleshootResult>(await request) },
})

export const reasonOr = (fallback: string) => (error: unknown) =>
  hasUnknownOutcome(error) ? UNKNOWN_OUTCOME : messageOf(error, fallback)
