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

/** The accounts of the staff, and of users with beta features. */
export interface AdminStaffMethods {
  staffList: (body: {
    data: StaffFilters & { page: number; per_page: number }
  }) => Paged<UserRecord> & { stats?: StaffStats }
  /** Without a password the service makes one. */
  createStaff: (body: { data: Account & { role: number; send_invite: boolean } }) => ActionAnswer
  /** Role and password stay unless they are sent. */
  updateStaff: (body: { data: Account & { userId: number; role?: number } }) => ActionAnswer
  sendStaffInvite: ActionOnStaff
  /** The account stays, as a plain user's without beta features. */
  removeStaff: ActionOnStaff
  /** Takes along everything that belongs to the account. */
  deleteStaff: ActionOnStaff
}
