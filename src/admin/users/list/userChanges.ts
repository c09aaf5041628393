import type { UserRecord } from '@/types/user'

/** A change of a user that takes one question and one request. */
export interface UserChange {
  title: string
  /** The question, up to the user's name. */
  question: string
  method: 'lockUser' | 'unlockUser' | 'enableBetaUser' | 'disableBetaUser'
  done: string
}

const LOCK: UserChange = { title: 'Lock User', question: 'Lock', method: 'lockUser', done: 'User locked' }
const UNLOCK: UserChange = { title: 'Unlock User', question: 'Unlock', method: 'unlockUser', done: 'User unlocked' }
const BETA_ON: UserChange = {
  title: 'Enable Beta',
  question: 'Enable beta for',
  method: 'enableBetaUser',
  done: 'Beta enabled',
}
const BETA_OFF: UserChange = {
  title: 'Disable Beta',
  question: 'Disable beta for',
  method: 'disableBetaUser',
  done: 'Beta disabled',
}

export const lockChange = ({ locked }: UserRecord) => (locked ? UNLOCK : LOCK)
export const betaChange = ({ is_beta }: UserRecord) => (is_beta ? BETA_OFF : BETA_ON)
