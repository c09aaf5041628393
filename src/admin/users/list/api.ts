import { remoteCall } from '@/app/remoteCall'
import type { ListQuery } from '@/shared/useList'
import type { PagedList } from '@/types/api'
import type { SubscriptionPlan, UserFilters, UserRecord } from '@/types/user'

export const fetchUsers = ({ filters, page, perPage }: ListQuery<UserFilters>) =>
  remoteCall<PagedList<UserRecord>>('admin', 'userList', { ...filters, per_page: perPage, page })

export async function fetchPlans(): Promise<SubscriptionPlan[]> {
  const answer = await remoteCall<{ data?: SubscriptionPlan[] | null }>('admin', 'getPlans', { includeInactive: 1 })
  return answer.data ?? []
}
