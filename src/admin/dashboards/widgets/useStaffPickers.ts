import { computed } from 'vue'
import { useUserOptions } from '@/admin/users/widgets/useUserOptions'
import type { FieldOption } from '@/shared/fields'
import { useBotListStore } from '@/stores/botListStore'
import type { UserRecord } from '@/types/user'

/** The users who trade and the bots, to narrow a dashboard by. What can't be loaded leaves its picker empty. */
export function useStaffPickers(labelOf?: (user: UserRecord) => string) {
  const bots = useBotListStore()
  if (!bots.names.length) void bots.fetchNames()
  return {
    users: useUserOptions({ scope: 'relevant', labelOf }),
    bots: computed((): FieldOption<number>[] =>
      bots.names.map(({ id, name }) => ({ value: id, label: name ?? `Bot #${id}` })),
    ),
  }
}
