import { answerFields, remoteAnswer } from '@/app/remoteCall'
import type { SystemOperation } from '@/types/remote/admin/troubleshoot'
import type { TroubleshootResult } from '@/types/troubleshoot'

export const RESOURCE = 'admin/troubleshoot'

/** The client is built, or every program restarted. */
export const PATIENCE = { timeout: 10 * 60_000 }

/** Whatever came back: an answer without a result is one that did not succeed. */
export const resultIn = (answer: unknown): TroubleshootResult => ({
  success: false,
  ...answerFields<TroubleshootResult>(answer),
})

/** An operation that didn't succeed has an answer too. */
export const runOperation = async (operation: SystemOperation) => ({
  result: resultIn(await remoteAnswer(RESOURCE, operation, { data: {} }, PATIENCE)),
})
