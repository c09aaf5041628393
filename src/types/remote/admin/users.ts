import type { ActionAnswer } from '../../api'
import type { PendingUser, UserRecord } from '../../user'
import type { Data } from '../answers'

type ChangeOfUser = (body: { data: { userId: number } }) => ActionAnswer

/** Requests of the staff about the accounts of users. */
export interface AdminUserMethods {
  getUser: (body: { userId: number }) => Data<UserRecord>
  /** If no password is sent, the present one stays. */
  updateUser: (body: {
    data: { userId: number; name: string; email: string; role?: number; password?: string }
  }) => ActionAnswer
  lockUser: ChangeOfUser
  unlockUser: ChangeOfUser
  enableBetaUser: ChangeOfUser
  disableBetaUser: ChangeOfUser
  /** Deletes the user with everything that belongs to the account. */
  deleteUser: ChangeOfUser
  updateUserPlan: (body: { data: { userId: number; planId: number } }) => ActionAnswer
  /** `id` is the number of the broker account. */
  deleteUserDemateAccount: (body: { data: { id: number } }) => ActionAnswer
  /** Lists the users whose accounts staff have yet to approve. */
  listPendingUsers: () => Data<{ users?: PendingUser[] }>
  approveUser: (body: { userId: number }) => ActionAnswer
  rejectUser: (body: { userId: number }) => ActionAnswer
}
