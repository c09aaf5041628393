import { computed, onBeforeMount } from 'vue'
import { searchBots } from '@/admin/bots/widgets/searchBots'
import { userSearch } from '@/admin/users/widgets/searchUsers'
import { MARKET_INDICES } from '@/shared/catalogues/markets'
import { botName } from '@/shared/formats/botName'
import type { Field } from '@/shared/forms/fields'
import { useBotListStore } from '@/stores/botListStore'
import type { ReportQuery } from './useReport'

const MARKETS = Object.values(MARKET_INDICES).map(({ key, name }) => ({ value: key, label: name }))

/**
 * Makes the fields for a report's choices, in the order of its filters. The report doesn't wait for the bots' names.
 */
export function useFilterFields(filters: ReportQuery, isStaff: boolean) {
  const bots = useBotListStore()
  const searchUsers = userSearch()
  onBeforeMount(() => {
    if (!isStaff && 'botId' in filters && !bots.names.length) void bots.fetchNames()
  })

  return computed(() => {
    const ownBots = bots.names.map(({ id, name }) => ({ value: id, label: botName({ id, name }) }))
    const botChoice = isStaff ? { search: searchBots } : { options: ownBots }
    const known: Partial<Record<keyof ReportQuery, Omit<Field, 'name'>>> = {
      userId: { label: 'User', icon: 'people', search: searchUsers },
      market: { label: 'Market', icon: 'show_chart', options: MARKETS },
      botId: { ...botChoice, label: 'Bot', icon: 'smart_toy' },
    }
    return (Object.keys(filters) as (keyof ReportQuery)[]).flatMap((name): Field[] => {
      const field = known[name]
      if (!field) return []
      return [{ ...field, name, clearable: true, label: isStaff ? `Filter by ${field.label}` : field.label }]
    })
  })
}
