import { answerFields } from '@/app/remoteCall'
import type { Data } from '@/types/remote/answers'
import type { TroubleshootResult } from '@/types/troubleshoot'

export const RESOURCE = 'admin/troubleshoot'

/** Building the client and restarting every program take minutes. */
export const PATIENCE = { timeout: 10 * 60_000 }

/** Reads the result of an operation. A refusal has one too, and an answer without any counts as a failure. */
export const resultOf = async (
  request: Promise<Data<TroubleshootResult>>,
): Promise<{ result: TroubleshootResult }> => ({
  result: { success: false, ...answerFields(await request) },
})

/** The notice for somebody who has left the screen before the operation ended. */
export const inShort =
  (name: string) =>
  ({ result: { success, message } }: { result: TroubleshootResult }) =>
    [success ? 'positive' : 'negative', `${name}: ${message || (success ? 'Done' : 'Failed')}`] as const
