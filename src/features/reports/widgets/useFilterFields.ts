import { computed, onBeforeMount } from 'vue'
import { searchBots } from '@/admin/bots/widgets/searchBots'
import { remoteCall } from '@/app/remoteCall'
import type { Field } from '@/shared/fields'
import { MARKET_INDICES } from '@/shared/markets'
import { useLoad } from '@/shared/useLoad'
import { useBotListStore } from '@/stores/botListStore'
import type { ReportQuery } from './useReport'

const MOST_USERS = 1000

async function fetchUsers() {
  const { data } = await remoteCall('admin', 'userList', { per_page: MOST_USERS, page: 1 })
  return (data ?? []).map(({ id, name, email }) => ({ value: id, label: `${name} (${email})` }))
}

const MARKETS = Object.values(MARKET_INDICES).map(({ key, name }) => ({ value: key, label: name }))

/** The controls of a report's choices among records, in the order of its filters. Its report doesn't wait for them. */
export function useFilterFields(filters: ReportQuery, isStaff: boolean) {
  const bots = useBotListStore()
  const users = useLoad(fetchUsers, { initial: [], immediate: 'userId' in filters, label: 'Failed to load users:' })
  onBeforeMount(() => {
    if (!isStaff && 'botId' in filters && !bots.names.length) void bots.fetchNames()
  })

  return computed(() => {
    const known: Partial<Record<keyof ReportQuery, Omit<Field, 'name'>>> = {
      userId: { label: 'User', icon: 'people', options: users.data.value },
      market: { label: 'Market', icon: 'show_chart', options: MARKETS },
      botId: {
        label: 'Bot',
        icon: 'smart_toy',
        ...(isStaff
          ? { search: searchBots }
          : { options: bots.names.map(({ id, name }) => ({ value: id, label: name ?? `Bot #${id}` })) }),
      },
    }
    return (Object.keys(filters) as (keyof ReportQuery)[]).flatMap((name): Field[] => {
      const field = known[name]
      if (!field) return []
      return [{ ...field, name, clearable: true, label: isStaff ? `Filter by ${field.label}` : field.label }]
    })
  })
}
