import { remoteCall } from '@/app/remoteCall'
import type { UserRecord } from '@/types/user'

export async function fetchUser(userId: number): Promise<UserRecord> {
  const { data } = await remoteCall('admin', 'getUser', { userId })
  if (!data) throw new Error('The answer holds no user')
  return data
}
