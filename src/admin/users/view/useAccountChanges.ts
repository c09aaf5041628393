import { remoteCall } from '@/app/remoteCall'
import { useAction } from '@/shared/steps/useAction'
import type { ViewedUser } from '@/types/userView'

const CHANGES = {
  lockUser: { name: 'Lock User', icon: 'lock', done: 'User locked successfully', failed: 'Failed to lock user' },
  unlockUser: {
    name: 'Unlock User',
    icon: 'lock_open',
    done: 'User unlocked successfully',
    failed: 'Failed to unlock user',
  },
  enableBetaUser: {
    name: 'Enable Beta',
    icon: 'science',
    done: 'Beta enabled successfully',
    failed: 'Failed to enable beta',
  },
  disableBetaUser: {
    name: 'Disable Beta',
    icon: 'science',
    done: 'Beta disabled successfully',
    failed: 'Failed to disable beta',
  },
} as const
type Change = keyof typeof CHANGES

const lockChange = ({ locked }: ViewedUser) => (locked ? 'unlockUser' : 'lockUser')
const betaChange = ({ is_beta }: ViewedUser) => (is_beta ? 'disableBetaUser' : 'enableBetaUser')

/** Locks and unlocks a user, and lets the user in and out of the beta programme, without a question. */
export function useAccountChanges(reload: () => Promise<boolean>) {
  const { run, isBusy } = useAction(
    ({ id: userId }: ViewedUser, change: Change) => remoteCall('admin', change, { data: { userId } }),
    {
      done: (_answer, _user, change) => CHANGES[change].done,
      failed: (_error, _user, change) => CHANGES[change].failed,
      record: 'user',
      shows: reload,
    },
  )
  const entry = (user: ViewedUser, change: Change) => ({
    ...CHANGES[change],
    run: () => run(user, change),
  })
  return {
    isBusy,
    lock: (user: ViewedUser) => entry(user, lockChange(user)),
    beta: (user: ViewedUser) => entry(user, betaChange(user)),
  }
}
