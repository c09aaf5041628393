import { computed } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import type { FieldOption } from '@/shared/fields'
import { useLoad } from '@/shared/useLoad'
import { nameAndEmail } from '@/shared/userNames'
import { useBotListStore } from '@/stores/botListStore'
import type { UserRecord } from '@/types/user'

async function fetchTraders(): Promise<UserRecord[]> {
  const { data } = await remoteCall('admin', 'userList', { scope: 'relevant', per_page: 1000, page: 1 })
  return data ?? []
}

/** The users who trade and the bots, to narrow a dashboard by. What can't be loaded leaves its picker empty. */
export function useStaffPickers(labelOf: (user: UserRecord) => string = nameAndEmail) {
  const bots = useBotListStore()
  if (!bots.names.length) void bots.fetchNames()
  const { data: traders } = useLoad(fetchTraders, { initial: [], label: 'Failed to load users:' })
  return {
    users: computed((): FieldOption<number>[] =>
      traders.value.map((user) => ({ value: user.id, label: labelOf(user) })),
    ),
    bots: computed((): FieldOption<number>[] =>
      bots.names.map(({ id, name }) => ({ value: id, label: name ?? `Bot #${id}` })),
    ),
  }
}
