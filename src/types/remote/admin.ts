import type { ImpersonationGrant, SessionUser } from '../session'
import type { SubscriptionPlan } from '../plan'
import type { UserFilters, UserRecord } from '../user'
import type { AdminTradeMethods } from './admin/trades'
import type { Data, Paged } from './answers'

type Id = number | string

interface UserListArgs extends UserFilters {
  per_page: number
  page?: number
  /** With "relevant", only users who trade are listed. */
  scope?: 'relevant'
}

interface DeletionArgs {
  dateRange: { singleDate: string } | { startDate: string; endDate: string }
  userIds: Id[] | 'all'
  botIds: Id[] | 'all'
  confirmation: true
}

/** Requests that several screens of the staff share, and acting as a user. */
export interface AdminMethods extends AdminTradeMethods {
  userList: (body: UserListArgs) => Paged<UserRecord>
  getPlans: (body?: { includeInactive?: 1 }) => Data<SubscriptionPlan[]>
  /** The result is in `data` or beside it, the reason for a failure in `error`. */
  deleteTradesAndBotData: (body: DeletionArgs) => Data<Record<string, unknown>>
  impersonateUser: (body: { data: { userId: number } }) => Data<ImpersonationGrant>
  /** Ends acting as a user, and answers with a session of the administrator. */
  stopImpersonating: (body: { data: { adminId: Id } }) => {
    message?: string
    data?: { token?: string; user?: SessionUser }
  }
}
