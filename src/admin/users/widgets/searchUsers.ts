import { answerRows, remoteCall } from '@/app/remoteCall'
import { isRecord, recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { SearchOption } from '@/shared/forms/fields'
import type { UserRecord } from '@/types/user'
import { fetchUser } from './fetchUser'

const MOST = 20

interface Naming {
  /** Calls users without a name by their e-mail address, if they have one, and not by their id. */
  byEmail?: boolean
}

export function userChoice(
  { id, name, userName, ...user }: UserRecord,
  { byEmail }: Naming = {},
): SearchOption<number> {
  const caption = user.email || user.userEmail || ''
  return { value: id, label: name || userName || (byEmail && caption) || `User #${id}`, caption }
}

interface UserSearch extends Naming {
  /** Finds only users who trade. */
  scope?: 'relevant'
}

/**
 * Makes the search of a field in which staff choose users. All users are too many for one list, so the service finds
 * those who fit what is typed. Before anything is typed, users who are chosen already come first, so that the field can
 * show their names.
 */
export function userSearch({ scope, ...naming }: UserSearch = {}) {
  const named = new Map<unknown, UserRecord>()

  return async (text: string, chosen?: unknown): Promise<SearchOption<number>[]> => {
    const search = text.trim()
    const query = { ...(search && { search }), ...(scope && { scope }), per_page: MOST, page: 1 }
    const found = recordsOf(answerRows(await remoteCall('admin', 'userList', query)))
    for (const user of found) named.set(user.id, user)
    if (search) return found.map((user) => userChoice(user, naming))

    const ids = [chosen ?? []].flat().filter((id) => typeof id === 'number')
    const asked = await Promise.allSettled(ids.filter((id) => !named.has(id)).map(fetchUser))
    for (const answer of asked) {
      if (answer.status === 'fulfilled') named.set(answer.value.id, answer.value)
    }
    const first = ids.flatMap((id) => named.get(id) ?? [])
    const offered = new Map([...first, ...found].map((user) => [user.id, user]))
    return [...offered.values()].map((user) => userChoice(user, naming))
  }
}

/** Counts all users. Null if the service doesn't tell. */
export async function countUsers(): Promise<number | null> {
  const answer: unknown = await remoteCall('admin', 'userList', { per_page: 1, page: 1 })
  const meta = isRecord(answer) && isRecord(answer.meta) ? answer.meta : {}
  return toNumber(meta.total) || null
}
