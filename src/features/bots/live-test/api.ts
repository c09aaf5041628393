import { remoteCall } from '@/app/remoteCall'
import type { Data } from '@/types/remote/answers'

async function dataOf<T>(request: Promise<Data<T>>): Promise<T> {
  const { data } = await request
  if (!data) throw new Error('The answer holds no data')
  return data
}

export const checkToken = () => dataOf(remoteCall('liveTest', 'checkToken'))
export const getStaticIpConfig = () => dataOf(remoteCall('liveTest', 'getStaticIpConfig'))
export const checkFunds = () => dataOf(remoteCall('liveTest', 'checkFunds'))
