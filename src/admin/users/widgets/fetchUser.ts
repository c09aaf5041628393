import { remoteCall } from '@/app/remoteCall'
import { readFirst, withChanges } from '@/shared/forms/changes'
import type { UserRecord } from '@/types/user'

export async function fetchUser(userId: number): Promise<UserRecord> {
  const { data } = await remoteCall('admin', 'getUser', { userId })
  if (!data) throw new Error('The answer holds no user')
  return data
}

/** Loads the account as it is by now, and lays over it what was changed in a form that was filled from `opened`. */
export async function withPresentUser<Form extends object>(
  opened: UserRecord,
  formOf: (user: UserRecord) => Form,
  edited: Form,
): Promise<Form> {
  const entered = { ...edited }
  const before = formOf(opened)
  return withChanges(formOf({ ...opened, ...(await readFirst(fetchUser(opened.id))) }), entered, before)
}
