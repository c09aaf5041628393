import { remoteCall } from '@/app/remoteCall'
import { firstErrorMessage } from '@/shared/answers/failures'
import type { List } from '@/shared/loads/useList'
import { SENDING } from '@/shared/steps/unanswered'
import { useAction } from '@/shared/steps/useAction'
import type { UserRecord } from '@/types/user'
import type { RowAction } from '@/ui/RowActions.vue'
import { isSelf } from '../users/widgets/isSelf'
import { betaChange, DELETE, INVITE, lockChange, REMOVE, type StaffChange } from './staffChanges'

const ADMIN = 1

/** Makes the buttons of an account's row. */
export function useStaffActions(list: List<UserRecord>) {
  const changesUser = { record: 'user', shows: list.load }
  const sendsMail = { record: 'invitation of user', unsure: SENDING }

  const useChange = (effect: typeof changesUser | typeof sendsMail = changesUser) =>
    useAction(
      ({ id: userId }: UserRecord, { method }: StaffChange) => remoteCall('admin', method, { data: { userId } }),
      {
        ask: (staff, { title, question, danger }) => ({
          title,
          message: question(staff),
          ok: danger,
          danger: Boolean(danger),
        }),
        done: (_answer, _staff, { done }) => done,
        failed: (error, _staff, { failed }) => firstErrorMessage(error, failed),
        ...effect,
      },
    )
  const beta = useChange()
  const lock = useChange()
  const invite = useChange(sendsMail)
  const removal = useChange()
  const deletion = useChange()

  const action = (staff: UserRecord, { run, isBusy }: typeof beta, change: StaffChange) => ({
    busy: isBusy(staff),
    run: () => run(staff, change),
  })

  return (staff: UserRecord, edit: () => void): RowAction[] => [
    { name: 'Edit', icon: 'edit', run: edit, main: true },
    {
      name: betaChange(staff).title,
      icon: 'science',
      tone: staff.is_beta ? 'accent' : undefined,
      ...action(staff, beta, betaChange(staff)),
    },
    {
      name: staff.locked ? 'Unlock' : 'Lock',
      icon: staff.locked ? 'lock_open' : 'lock',
      disable: isSelf(staff),
      ...action(staff, lock, lockChange(staff)),
    },
    { name: 'Send invite', icon: 'mail', ...action(staff, invite, INVITE) },
    { name: 'Remove from staff', icon: 'person_remove', ...action(staff, removal, REMOVE) },
    {
      name: 'Delete',
      icon: 'delete',
      tone: 'loss',
      disable: isSelf(staff) || Number(staff.role) === ADMIN,
      ...action(staff, deletion, DELETE),
    },
  ]
}
