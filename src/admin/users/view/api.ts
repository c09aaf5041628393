import { apiService } from '@/app/apiService'
import { answerData, remoteCall } from '@/app/remoteCall'
import type { CloudProvider } from '@/types/cloudServer'
import type { UserTroubleshootData, UserViewData } from '@/types/userView'

/** Of one user, with nothing left out. */
export async function fetchUserView(userId: number) {
  const answer = answerData<Partial<UserViewData> | null>(
    await remoteCall('admin', 'getUserViewData', { userId, for: 'today' }),
  )
  if (!answer?.user) throw new Error('The answer holds no user')
  const { user, report, overallReport, bots, botsCount, trades, orderManagers, storage } = answer
  return {
    ...{ user, botsCount, storage },
    report: report ?? {},
    overallReport: overallReport ?? {},
    bots: bots ?? [],
    trades: trades ?? [],
    orderManagers: orderManagers ?? [],
  }
}
export type UserView = Awaited<ReturnType<typeof fetchUserView>>

export const fetchTroubleshooting = async (userId: number) =>
  answerData<UserTroubleshootData>(await remoteCall('admin', 'getUserTroubleshootData', { userId })) ?? {}

export async function fetchProviders(): Promise<CloudProvider[]> {
  return (await apiService.options('/v1/orderManager', 'cloudProviders')).data?.providers ?? []
}

export const fetchServer = async (id: number) =>
  (await apiService.options('/v1/orderManager', 'cloudStatus', { cloud_instance_id: id })).data?.cloud_instance
