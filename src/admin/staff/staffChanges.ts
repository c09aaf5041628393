import { nameAndEmail, userName } from '@/shared/formats/userNames'
import type { UserRecord } from '@/types/user'

/** A change of a staff account that takes one question and one request. */
export interface StaffChange {
  title: string
  question: (staff: UserRecord) => string
  method:
    'enableBetaUser' | 'disableBetaUser' | 'lockUser' | 'unlockUser' | 'sendStaffInvite' | 'removeStaff' | 'deleteStaff'
  done: string
  failed: string
  /** The confirming button's text, where the change can't be taken back. */
  danger?: string
}

const BETA_ON: StaffChange = {
  title: 'Enable beta',
  question: (staff) => `Enable beta for ${userName(staff)}?`,
  method: 'enableBetaUser',
  done: 'Beta enabled',
  failed: 'Failed to update beta',
}
const BETA_OFF: StaffChange = {
  title: 'Disable beta',
  question: (staff) => `Disable beta for ${userName(staff)}?`,
  method: 'disableBetaUser',
  done: 'Beta disabled',
  failed: 'Failed to update beta',
}
const LOCK: StaffChange = {
  title: 'Lock account',
  question: (staff) => `Lock ${userName(staff)}?`,
  method: 'lockUser',
  done: 'Account locked',
  failed: 'Failed to update lock',
}
const UNLOCK: StaffChange = {
  title: 'Unlock account',
  question: (staff) => `Unlock ${userName(staff)}?`,
  method: 'unlockUser',
  done: 'Account unlocked',
  failed: 'Failed to update lock',
}

export const betaChange = ({ is_beta }: UserRecord) => (is_beta ? BETA_OFF : BETA_ON)
export const lockChange = ({ locked }: UserRecord) => (locked ? UNLOCK : LOCK)

export const INVITE: StaffChange = {
  title: 'Send invite',
  question: (staff) => `Send a staff invite email to ${staff.email || userName(staff)}?`,
  method: 'sendStaffInvite',
  done: 'Invite queued',
  failed: 'Failed to send invite',
}
export const REMOVE: StaffChange = {
  title: 'Remove from staff',
  question: (staff) =>
    `Remove staff access for ${userName(staff)}? The account becomes a regular user with beta disabled.`,
  method: 'removeStaff',
  done: 'Staff access removed',
  failed: 'Failed to remove staff',
}
export const DELETE: StaffChange = {
  title: 'Delete staff account',
  question: (staff) => `Delete ${nameAndEmail(staff)} and all related data? This cannot be undone.`,
  method: 'deleteStaff',
  done: 'Staff account deleted',
  failed: 'Failed to delete staff',
  danger: 'Delete',
}
