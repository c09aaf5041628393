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

/**
 * Makes the step that turns the lock or the beta programme on and off. Each has a step of its own, so that a press on
 * one says that the other is still under way. A second press on the same step would be ignored in silence.
 */
function useChange(changeOf: (user: ViewedUser) => Change, reload: () => Promise<boolean>) {
  const { run, isBusy } = useAction(
    ({ id: userId }: ViewedUser, change: Change) => remoteCall('admin', change, { data: { userId } }),
    {
      done: (_answer, _user, change) => CHANGES[change].done,
      failed: (_error, _user, change) => CHANGES[change].failed,
      record: 'user',
      shows: reload,
    },
  )
  return (user: ViewedUser) => {
    const change = changeOf(user)
    const { name, icon } = CHANGES[change]
    return { name, icon, isBusy: isBusy(user), run: () => run(user, change) }
  }
}

/** Locks and unlocks a user, and lets the user in and out of the beta programme, without a question. */
export const useAccountChanges = (reload: () => Promise<boolean>) => ({
  lock: useChange(({ locked }) => (locked ? 'unlockUser' : 'lockUser'), reload),
  beta: useChange(({ is_beta }) => (is_beta ? 'disableBetaUser' : 'enableBetaUser'), reload),
})
