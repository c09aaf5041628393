import { answerFields } from '@/app/remoteCall'
import type { TroubleshootResult } from '@/types/troubleshoot'

export const RESOURCE = 'admin/troubleshoot'

/** The client is built, or every program restarted. */
export const PATIENCE = { timeout: 10 * 60_000 }

/** What did not succeed has an answer too, and so has what came back without a result. */
export const resultOf = async (request: Promise<unknown>): Promise<{ result: TroubleshootResult }> => ({
  result: { success: false, ...answerFields<TroubleshootResult>(await request) },
})

/** What is said of it to somebody who has gone on meanwhile. */
export const inShort =
  (name: string) =>
  ({ result: { success, message } }: { result: TroubleshootResult }) =>
    [success ? 'positive' : 'negative', `${name}: ${message || (success ? 'Done' : 'Failed')}`] as const
