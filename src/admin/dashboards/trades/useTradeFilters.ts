import { computed, ref } from 'vue'
import { searchBots } from '@/admin/bots/widgets/searchBots'
import { useUserOptions } from '@/admin/users/widgets/useUserOptions'
import type { FilterField } from '@/shared/fields'
import type { MarketKey } from '@/types/market'
import type { AdminReportFilters } from '@/types/report'
import type { UserRecord } from '@/types/user'
import { tradeRangeDates, type Period } from '../widgets/periods'

const MARKETS: { value: MarketKey; label: string }[] = [
  { value: 'nifty_50', label: 'Nifty 50' },
  { value: 'bank_nifty', label: 'Bank Nifty' },
  { value: 'sensex', label: 'Sensex' },
]

interface TradeFilters {
  userId?: number | null
  botId?: number | null
  botTypes?: MarketKey[] | null
}

interface FilterTexts {
  /** Before "user", "bot" and "market". */
  tip: string
  markets: string
  userLabel?: (user: UserRecord) => string
  datesOf?: typeof tradeRangeDates
}

/** What staff narrow the market trade report by, and what the report is asked for. */
export function useTradeFilters({ tip, markets, userLabel, datesOf = tradeRangeDates }: FilterTexts) {
  const period = ref<Period>({ key: 'today', from: '', to: '' })
  const filters = ref<TradeFilters>({})
  const users = useUserOptions({ scope: 'relevant', labelOf: userLabel })

  const fields = computed((): FilterField<TradeFilters>[] => [
    { name: 'userId', label: 'User', options: users.value, tip: `${tip} user`, clearable: true },
    { name: 'botId', label: 'Bot', search: searchBots, tip: `${tip} bot`, clearable: true },
    { name: 'botTypes', label: markets, options: MARKETS, tip: `${tip} market`, clearable: true, multiple: true },
  ])

  function query(): AdminReportFilters {
    const dates = datesOf(period.value, new Date())
    return { ...filters.value, tradeDateFrom: dates?.from, tradeDateTo: dates?.to }
  }

  return { period, filters, fields, query }
}
