import { ref } from 'vue'
import { searchBots } from '@/admin/bots/widgets/searchBots'
import { userSearch } from '@/admin/users/widgets/searchUsers'
import type { FilterField } from '@/shared/forms/fields'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import type { MarketKey } from '@/types/market'
import type { AdminReportFilters } from '@/types/report'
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
  /** The start of each filter's tooltip, before "user", "bot" and "market". */
  tip: string
  markets: string
  datesOf?: typeof tradeRangeDates
}

/** The period and the filters of the trade report, and what the service is asked for. */
export function useTradeFilters({ tip, markets, datesOf = tradeRangeDates }: FilterTexts) {
  const period = ref<Period>({ key: 'today', from: '', to: '' })
  const filters = ref<TradeFilters>({})
  useKeptChoice('period of trades', period)
  useKeptChoice('filters of trades', filters)

  const fields: FilterField<TradeFilters>[] = [
    { name: 'userId', label: 'User', search: userSearch({ scope: 'relevant' }), tip: `${tip} user`, clearable: true },
    { name: 'botId', label: 'Bot', search: searchBots, tip: `${tip} bot`, clearable: true },
    { name: 'botTypes', label: markets, options: MARKETS, tip: `${tip} market`, clearable: true, multiple: true },
  ]

  function query(): AdminReportFilters {
    const dates = datesOf(period.value, new Date())
    return { ...filters.value, tradeDateFrom: dates?.from, tradeDateTo: dates?.to }
  }

  return { period, filters, fields, query }
}
