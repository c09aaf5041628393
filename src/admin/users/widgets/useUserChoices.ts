import { answerRows, remoteCall } from '@/app/remoteCall'
import type { SearchOption } from '@/shared/fields'
import { useLoad, type Loaded } from '@/shared/useLoad'
import type { UserRecord } from '@/types/user'

interface Naming {
  /** Who has no name is called by the address, before the id. */
  byEmail?: boolean
}

export function userChoice(
  { id, name, userName, ...user }: UserRecord,
  { byEmail }: Naming = {},
): SearchOption<number> {
  const caption = user.email || user.userEmail || ''
  const label = name || userName || (byEmail && caption) || `User #${id}`
  return { value: id, label, caption, words: [userName, user.userEmail, id].filter(Boolean).join(' ') }
}

/** Whom something can be sent to. `failure` is told whenever they can't be loaded. */
export const useUserChoices = (
  failure: string,
  label: string,
  naming?: Naming,
): Loaded<readonly SearchOption<number>[]> =>
  useLoad<readonly SearchOption<number>[]>(
    async () =>
      answerRows<UserRecord>(await remoteCall('admin', 'userList', { per_page: 1000 })).map((user) =>
        userChoice(user, naming),
      ),
    { initial: [], onFailure: 'empty', report: 'notice', failureText: () => failure, label },
  )
