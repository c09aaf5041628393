import { answerData, remoteCall } from '@/app/remoteCall'
import { accepted } from '@/shared/failures'
import type { ActionAnswer } from '@/types/api'
import type { FundsCheck, StaticIpCheck, TokenCheck } from '@/types/liveTest'

async function check<Answer>(method: string): Promise<Answer> {
  const { data } = await remoteCall<{ data?: Answer | null }>('liveTest', method)
  if (!data) throw new Error(`The answer to ${method} holds no data`)
  return data
}

export const checkToken = () => check<TokenCheck>('checkToken')
export const getStaticIpConfig = () => check<StaticIpCheck>('getStaticIpConfig')
export const checkFunds = () => check<FundsCheck>('checkFunds')

/** Only an answer that says so is a success. */
export async function requestOrderManager(): Promise<ActionAnswer> {
  const answer = answerData<ActionAnswer | null>(await remoteCall('demateAccount', 'requestOrderManager'))
  return accepted({ ...answer, success: answer?.success === true })
}
