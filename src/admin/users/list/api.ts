import { remoteCall } from '@/app/remoteCall'
import type { ListQuery } from '@/shared/useList'
import type { SubscriptionPlan, UserFilters } from '@/types/user'

export const fetchUsers = ({ filters, page, perPage }: ListQuery<UserFilters>) =>
  remoteCall('admin', 'userList', { ...filters, per_page: perPage, page })

export async function fetchPlans(): Promise<SubscriptionPlan[]> {
  const answer = await remoteCall('admin', 'getPlans', { includeInactive: 1 })
  return answer.data ?? []
}
