import { answerRows, remoteCall } from '@/app/remoteCall'
import type { FieldOption } from '@/shared/fields'
import { useLoad, type Loaded } from '@/shared/useLoad'
import type { UserRecord } from '@/types/user'

export interface UserChoice extends FieldOption<number> {
  /** Empty where none is known. */
  email: string
  /** What a search looks into, in small letters. */
  search: string
}

interface Naming {
  /** Who has no name is called by the address, before the id. */
  byEmail?: boolean
}

export function userChoice({ id, name, userName, ...user }: UserRecord, { byEmail }: Naming = {}): UserChoice {
  const email = user.email || user.userEmail || ''
  const label = name || userName || (byEmail && email) || `User #${id}`
  const search = [label, name, userName, user.email, user.userEmail, id].filter(Boolean).join(' ').toLowerCase()
  return { value: id, label, email, search }
}

/** Whom something can be sent to. `failure` is told whenever they can't be loaded. */
export const useUserChoices = (failure: string, label: string, naming?: Naming): Loaded<readonly UserChoice[]> =>
  useLoad<readonly UserChoice[]>(
    async () =>
      answerRows<UserRecord>(await remoteCall('admin', 'userList', { per_page: 1000 })).map((user) =>
        userChoice(user, naming),
      ),
    { initial: [], onFailure: 'empty', report: 'notice', failureText: () => failure, label },
  )
