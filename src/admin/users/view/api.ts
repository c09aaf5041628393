import { apiService } from '@/app/apiService'
import { answerData, remoteCall } from '@/app/remoteCall'
import type { CloudProvider } from '@/types/orderManager'
import type { UserTroubleshootData, UserViewData } from '@/types/userView'

export async function fetchUserView(userId: number): Promise<UserViewData> {
  const view = answerData<Partial<UserViewData>>(await remoteCall('admin', 'getUserViewData', { userId, for: 'today' }))
  const { user } = view ?? {}
  if (!user) throw new Error('The answer holds no user')
  return { ...view, user }
}

export const fetchTroubleshooting = async (userId: number) =>
  answerData<UserTroubleshootData>(await remoteCall('admin', 'getUserTroubleshootData', { userId })) ?? {}

export async function fetchProviders(): Promise<CloudProvider[]> {
  return (await apiService.options('/v1/orderManager', 'cloudProviders')).data?.providers ?? []
}

export const fetchServer = async (id: number) =>
  (await apiService.options('/v1/orderManager', 'cloudStatus', { cloud_instance_id: id })).data?.cloud_instance
