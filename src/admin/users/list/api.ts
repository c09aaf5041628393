import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { ListQuery } from '@/shared/loads/useList'
import type { DematAccount } from '@/types/demateAccount'
import type { SubscriptionPlan } from '@/types/plan'
import type { UserFilters } from '@/types/user'

export const fetchUsers = ({ filters, page, perPage }: ListQuery<UserFilters>) =>
  remoteCall('admin', 'userList', { ...filters, per_page: perPage, page })

export async function fetchPlans(): Promise<SubscriptionPlan[]> {
  const answer = await remoteCall('admin', 'getPlans', { includeInactive: 1 })
  return recordsOf(answer.data)
}

export async function fetchBrokerAccounts(userId: number): Promise<DematAccount[]> {
  return recordsOf((await remoteCall('admin', 'getUserDemateAccounts', { userId })).data)
}
