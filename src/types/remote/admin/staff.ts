import type { ActionAnswer } from '../../api'
import type { StaffFilters, StaffStats } from '../../staff'
import type { UserRecord } from '../../user'
import type { Paged } from '../answers'

interface Account {
  name: string
  email: string
  telegram_id: string | null
  is_beta: boolean
  password?: string
}

type ActionOnStaff = (body: { data: { userId: number } }) => ActionAnswer

/** Requests about the accounts of staff, and of users with beta features. */
export interface AdminStaffMethods {
  staffList: (body: {
    data: StaffFilters & { page: number; per_page: number }
  }) => Paged<UserRecord> & { stats?: StaffStats }
  /** If no password is sent, the service makes one up. */
  createStaff: (body: { data: Account & { role: number; send_invite: boolean } }) => ActionAnswer
  /** If no role or password is sent, the present one stays. */
  updateStaff: (body: { data: Account & { userId: number; role?: number } }) => ActionAnswer
  sendStaffInvite: ActionOnStaff
  /** Turns the account into that of a plain user without beta features. */
  removeStaff: ActionOnStaff
  /** Deletes the account with everything that belongs to it. */
  deleteStaff: ActionOnStaff
}
