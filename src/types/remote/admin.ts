import type { ImpersonationGrant, SessionUser } from '../session'
import type { SubscriptionPlan } from '../plan'
import type { UserFilters, UserRecord } from '../user'
import type { AdminTradeMethods } from './admin/trades'
import type { Data, Paged } from './answers'

type Id = number | string

interface UserListArgs extends UserFilters {
  per_page: number
  page?: number
  /** Only users who trade. */
  scope?: 'relevant'
}

interface DeletionArgs {
  dateRange: { singleDate: string } | { startDate: string; endDate: string }
  userIds: Id[] | 'all'
  botIds: Id[] | 'all'
  confirmation: true
}

/** For staff. */
export interface AdminMethods extends AdminTradeMethods {
  userList: (body: UserListArgs) => Paged<UserRecord>
  getPlans: (body?: { includeInactive?: 1 }) => Data<SubscriptionPlan[]>
  /** What it did stands in `data` or beside it, a failure's text in `error`. */
  deleteTradesAndBotData: (body: DeletionArgs) => Data<Record<string, unknown>>
  impersonateUser: (body: { data: { userId: number } }) => Data<ImpersonationGrant>
  /** Gives the administrator back to who acts as a user. */
  stopImpersonating: (body: { data: { adminId: Id } }) => {
    message?: string
    data?: { token?: string; user?: SessionUser }
  }
}
