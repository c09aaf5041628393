import { answerData, remoteCall } from '@/app/remoteCall'
import { accepted } from '@/shared/failures'
import type { ActionAnswer } from '@/types/api'
import type { Data } from '@/types/remote/answers'

async function dataOf<T>(request: Promise<Data<T>>): Promise<T> {
  const { data } = await request
  if (!data) throw new Error('The answer holds no data')
  return data
}

export const checkToken = () => dataOf(remoteCall('liveTest', 'checkToken'))
export const getStaticIpConfig = () => dataOf(remoteCall('liveTest', 'getStaticIpConfig'))
export const checkFunds = () => dataOf(remoteCall('liveTest', 'checkFunds'))

/** Only an answer that says so is a success. */
export async function requestOrderManager(): Promise<ActionAnswer> {
  const answer = answerData<ActionAnswer | null>(await remoteCall('demateAccount', 'requestOrderManager'))
  return accepted({ ...answer, success: answer?.success === true })
}
