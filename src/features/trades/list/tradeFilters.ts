import { getMarketName } from '@/shared/catalogues/markets'
import type { DateScope } from '@/types/api'
import type { MarketType } from '@/types/market'
import type { TradeFilters } from '@/types/trade'
import { choices, type FilterField } from '@/shared/forms/fields'

interface Choices {
  bots: readonly { id: number; name?: string }[]
  markets: readonly MarketType[]
  /** Removes the tag of a day. */
  leaveDay: (day: DateScope) => void
}

/** The filters of all trade lists, in the order of the panel. */
export function tradeFilterFields({ bots, markets, leaveDay }: Choices): FilterField<TradeFilters>[] {
  return [
    { name: 'tradeId', label: 'TRADE ID', kind: 'number', placeholder: 'Enter ID', tag: (id) => `ID: ${id}` },
    {
      name: 'derivativeId',
      label: 'DERIVATIVE ID',
      kind: 'number',
      placeholder: 'Enter ID',
      tag: (id) => `Derivative #${id}`,
    },
    {
      name: 'botId',
      label: 'BOT',
      placeholder: 'All Bots',
      options: bots.map(({ id, name }) => ({ value: id, label: name ?? String(id) })),
    },
    {
      name: 'derivativeType',
      label: 'TYPE',
      placeholder: 'All',
      options: choices({ CE: 'CE', PE: 'PE' }),
    },
    {
      name: 'tradeType',
      label: 'TRADE TYPE',
      placeholder: 'All',
      options: choices({ buy: 'Buy', sell: 'Sell' }),
    },
    {
      name: 'tradeStatus',
      label: 'STATUS',
      placeholder: 'All',
      options: choices({ open: 'Open', closed: 'Closed' }),
    },
    {
      name: 'isLive',
      label: 'TRADING MODE',
      placeholder: 'All',
      options: [
        { value: true, label: 'Live' },
        { value: false, label: 'Paper' },
      ],
    },
    {
      name: 'pnlFilter',
      label: 'P&L',
      placeholder: 'All',
      options: choices({ profit: 'Profit', loss: 'Loss', breakeven: 'Breakeven' }),
    },
    {
      name: 'holdingTimeFilter',
      label: 'HOLDING TIME',
      placeholder: 'All',
      options: choices({
        lt_5: '< 5 min',
        '5_10': '5-10 min',
        '10_15': '10-15 min',
        '15_30': '15-30 min',
        '30_60': '30-60 min',
        gt_60: '> 1 hr',
      }),
    },
    {
      name: 'botTypeId',
      label: 'MARKET',
      placeholder: 'All',
      options: markets.filter(({ status }) => status).map(({ key, name }) => ({ value: key, label: name })),
      tag: getMarketName,
    },
    {
      name: 'dateFor',
      label: 'DATE',
      placeholder: 'Select',
      options: choices({ today: 'Today', yesterday: 'Yesterday' }),
      group: 'date',
      lift: leaveDay,
    },
    { name: 'dateFrom', label: 'CUSTOM RANGE', kind: 'date', group: 'date' },
    { name: 'dateTo', label: 'to', kind: 'date', group: 'date' },
    // Only other screens set this filter. Here it is never shown, but cleared with the others.
    { name: 'pnlRangeFilter', label: '', when: () => false },
  ]
}
