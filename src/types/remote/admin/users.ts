import type { ActionAnswer } from '../../api'
import type { PendingUser, UserRecord } from '../../user'
import type { Data } from '../answers'

type ChangeOfUser = (body: { data: { userId: number } }) => ActionAnswer

/** What the staff does with the accounts of users. */
export interface AdminUserMethods {
  getUser: (body: { userId: number }) => Data<UserRecord>
  /** The password stays unless a new one is sent. */
  updateUser: (body: {
    data: { userId: number; name: string; email: string; role?: number; password?: string }
  }) => ActionAnswer
  lockUser: ChangeOfUser
  unlockUser: ChangeOfUser
  enableBetaUser: ChangeOfUser
  disableBetaUser: ChangeOfUser
  /** Takes along everything that belongs to the user. */
  deleteUser: ChangeOfUser
  updateUserPlan: (body: { data: { userId: number; planId: number } }) => ActionAnswer
  /** `id` is the broker account's. */
  deleteUserDemateAccount: (body: { data: { id: number } }) => ActionAnswer
  /** Those whose accounts wait for a decision. */
  listPendingUsers: () => Data<{ users?: PendingUser[] }>
  approveUser: (body: { userId: number }) => ActionAnswer
  rejectUser: (body: { userId: number }) => ActionAnswer
}
