import { answerData, remoteCall } from '@/app/remoteCall'
import { accepted } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import type { ActionAnswer } from '@/types/api'
import type { DematAccount } from '@/types/demateAccount'
import type { BodyOf } from '@/types/remote/contract'

export async function fetchDemateAccounts(): Promise<DematAccount[]> {
  return recordsOf((await remoteCall('demateAccount', 'accountList')).data)
}

/** Asks for an order manager. Here only an answer with `success: true` counts as a success. */
export async function requestOrderManager(
  body?: BodyOf<'demateAccount', 'requestOrderManager'>,
): Promise<ActionAnswer> {
  const answer = answerData(await remoteCall('demateAccount', 'requestOrderManager', body))
  return accepted({ ...answer, success: answer?.success === true })
}
