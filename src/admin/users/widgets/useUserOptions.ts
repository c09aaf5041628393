import { computed } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import type { FieldOption } from '@/shared/fields'
import { useLoad } from '@/shared/useLoad'
import { nameAndEmail } from '@/shared/userNames'
import type { UserRecord } from '@/types/user'

interface UserOption extends FieldOption<number> {
  name?: string | null
}

interface UserOptionsSettings {
  /** Only those who trade. */
  scope?: 'relevant'
  labelOf?: (user: UserRecord) => string
}

/** The users, for a screen to choose one of them. When they can't be loaded, the choice stays as it was. */
export function useUserOptions({ scope, labelOf = nameAndEmail }: UserOptionsSettings = {}) {
  const { data: users } = useLoad(
    async () => {
      const { data } = await remoteCall('admin', 'userList', { ...(scope && { scope }), per_page: 1000, page: 1 })
      return Array.isArray(data) ? data : []
    },
    { initial: [], label: 'Failed to load users:' },
  )
  return computed((): UserOption[] =>
    users.value.map((user) => ({ value: user.id, label: labelOf(user), name: user.name })),
  )
}
