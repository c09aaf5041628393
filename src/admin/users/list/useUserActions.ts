import { remoteCall } from '@/app/remoteCall'
import { nameAndEmail, userName } from '@/shared/formats/userNames'
import type { List } from '@/shared/loads/useList'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import { useImpersonate } from '@/stores/useImpersonate'
import type { UserRecord } from '@/types/user'
import type { RowAction } from '@/ui/RowActions.vue'
import { isSelf } from '../widgets/isSelf'
import { betaChange, lockChange, type UserChange } from './userChanges'

const ADMIN = 1

/** Makes the buttons of a user's row. A confirmed step is taken on the user that its question named. */
export function useUserActions(list: List<UserRecord>) {
  const useChange = () =>
    useAction(
      ({ id: userId }: UserRecord, { method }: UserChange) => remoteCall('admin', method, { data: { userId } }),
      {
        ask: (user, { title, question }) => ({ title, message: `${question} ${userName(user)}?`, escapable: true }),
        done: (_answer, _user, { done }) => done,
        failed: 'Failed to update',
        record: 'user',
        shows: list.load,
      },
    )
  const lock = useChange()
  const beta = useChange()
  const impersonate = useImpersonate()

  const removal = useAction(({ id: userId }: UserRecord) => remoteCall('admin', 'deleteUser', { data: { userId } }), {
    ask: (user) => ({
      title: 'Delete User',
      message: `Delete ${nameAndEmail(user)} and all related data (bots, accounts, trades)? This cannot be undone.`,
      ok: 'Delete',
      danger: true,
      escapable: true,
    }),
    done: 'User deleted',
    failed: 'Failed to delete user',
    record: 'user',
    then: () => list.show({ page: 1 }),
    shows: list.load,
  })

  function remove(user: UserRecord): void {
    if (Number(user.role) === ADMIN) notify('negative', 'Admin users cannot be deleted')
    else void removal.run(user)
  }

  return (user: UserRecord, edit: Pick<RowAction, 'run' | 'busy'>): RowAction[] => {
    const lockOrUnlock = lockChange(user)
    const betaOnOrOff = betaChange(user)
    const page = `/admin/users/${user.id}`
    return [
      {
        name: lockOrUnlock.title,
        icon: user.locked ? 'lock_open' : 'lock',
        tone: user.locked ? 'profit' : 'loss',
        busy: lock.isBusy(user),
        disable: isSelf(user),
        run: () => lock.run(user, lockOrUnlock),
      },
      {
        name: betaOnOrOff.title,
        icon: 'science',
        tone: user.is_beta ? 'accent' : undefined,
        busy: beta.isBusy(user),
        run: () => beta.run(user, betaOnOrOff),
      },
      { name: 'View', icon: 'visibility', to: page, main: true },
      { name: 'Bots', icon: 'precision_manufacturing', to: { path: page, query: { section: 'bots' } }, main: true },
      { name: 'Edit', icon: 'edit', ...edit },
      { name: 'Login as', icon: 'login', busy: impersonate.isBusy(user), run: () => impersonate.run(user) },
      { name: 'Delete', icon: 'delete', tone: 'loss', busy: removal.isBusy(user), run: () => remove(user) },
    ]
  }
}
