import { toNumber } from '@/shared/formatters'
import { getMarketName } from '@/shared/markets'
import type { DateScope } from '@/types/api'
import type { MarketType } from '@/types/market'
import type { TradeFilters } from '@/types/trade'
import { choices, isUnset, type FieldValues, type FilterField } from '@/ui/fields'

const text = (value: unknown) => (typeof value === 'string' && value ? value : null)

const number = (value: unknown) => (isUnset(value) ? null : toNumber(value, NaN) || null)

const SCOPES: readonly DateScope[] = ['today', 'yesterday', 'last_7_trading_days', 'last_30_trading_days', 'overall']

/** Reads filters from controls or from an address; what can't be one is unset. */
export function tradeFiltersIn(values: FieldValues): TradeFilters {
  return {
    tradeId: number(values.tradeId),
    botId: number(values.botId),
    derivativeId: number(values.derivativeId),
    derivativeType: text(values.derivativeType),
    tradeType: text(values.tradeType),
    pnlFilter: text(values.pnlFilter),
    tradeStatus: text(values.tradeStatus),
    dateFrom: text(values.dateFrom),
    dateTo: text(values.dateTo),
    dateFor: SCOPES.find((scope) => scope === values.dateFor) ?? null,
    holdingTimeFilter: text(values.holdingTimeFilter),
    botTypeId: text(values.botTypeId),
    pnlRangeFilter: text(values.pnlRangeFilter),
    isLive: typeof values.isLive === 'boolean' ? values.isLive : null,
  }
}

interface Choices {
  bots: readonly { id: number; name?: string }[]
  markets: readonly MarketType[]
}

/** The filters of all trade lists, in the order of the panel. */
export function tradeFilterFields({ bots, markets }: Choices): FilterField[] {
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
      kind: 'select',
      placeholder: 'All Bots',
      options: bots.map(({ id, name }) => ({ value: id, label: name ?? String(id) })),
    },
    {
      name: 'derivativeType',
      label: 'TYPE',
      kind: 'select',
      placeholder: 'All',
      options: choices({ CE: 'CE', PE: 'PE' }),
    },
    {
      name: 'tradeType',
      label: 'TRADE TYPE',
      kind: 'select',
      placeholder: 'All',
      options: choices({ buy: 'Buy', sell: 'Sell' }),
    },
    {
      name: 'tradeStatus',
      label: 'STATUS',
      kind: 'select',
      placeholder: 'All',
      options: choices({ open: 'Open', closed: 'Closed' }),
    },
    {
      name: 'isLive',
      label: 'TRADING MODE',
      kind: 'select',
      placeholder: 'All',
      options: [
        { value: true, label: 'Live' },
        { value: false, label: 'Paper' },
      ],
    },
    {
      name: 'pnlFilter',
      label: 'P&L',
      kind: 'select',
      placeholder: 'All',
      options: choices({ profit: 'Profit', loss: 'Loss', breakeven: 'Breakeven' }),
    },
    {
      name: 'holdingTimeFilter',
      label: 'HOLDING TIME',
      kind: 'select',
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
      kind: 'select',
      placeholder: 'All',
      options: markets.filter(({ status }) => status).map(({ key, name }) => ({ value: key, label: name })),
      tag: (key) => getMarketName(String(key)),
    },
    {
      name: 'dateFor',
      label: 'DATE',
      kind: 'select',
      placeholder: 'Select',
      options: choices({ today: 'Today', yesterday: 'Yesterday' }),
      group: 'date',
    },
    { name: 'dateFrom', label: 'CUSTOM RANGE', kind: 'date', group: 'date' },
    { name: 'dateTo', label: 'to', kind: 'date', group: 'date' },
  ]
}
