import { remoteCall } from '@/app/remoteCall'
import { searchBots } from '@/admin/bots/widgets/searchBots'
import { choices, type FilterField } from '@/shared/forms/fields'
import { recordsOf } from '@/shared/answers/rows'
import { userName } from '@/shared/formats/userNames'
import type { MarketType } from '@/types/market'
import type { AdminTradeFilters } from '@/types/remote/admin/trades'

async function searchUsers(text: string, chosen?: number | null) {
  const { data } = await remoteCall('admin', 'getUsersWithTrades', {
    search: text,
    selectedId: chosen ?? undefined,
    limit: 20,
  })
  return recordsOf(data).map((user) => ({ value: user.id, label: userName(user), caption: user.email ?? undefined }))
}

/** The filters in the order of the panel. Links on other screens set some of them through the address. */
export const tradeFilters = (markets: readonly MarketType[]): FilterField<AdminTradeFilters>[] => [
  { name: 'tradeId', label: 'Trade ID', kind: 'number', clearable: true },
  { name: 'derivativeId', label: 'Derivative ID', kind: 'number', clearable: true, address: 'written' },
  {
    name: 'userId',
    label: 'Filter by User',
    search: searchUsers,
    placeholder: 'Type to search users',
    clearable: true,
    address: 'written',
  },
  {
    name: 'botId',
    label: 'Filter by Bot',
    search: searchBots,
    placeholder: 'Type to search bots',
    clearable: true,
    address: 'read',
  },
  { name: 'derivativeType', label: 'Type', options: choices({ CE: 'CE', PE: 'PE' }), clearable: true },
  { name: 'tradeType', label: 'Trade Type', options: choices({ buy: 'Buy', sell: 'Sell' }), clearable: true },
  {
    name: 'isLive',
    label: 'Trading',
    options: [
      { label: 'Live', value: true },
      { label: 'Paper', value: false },
    ],
    clearable: true,
  },
  {
    name: 'pnlFilter',
    label: 'P&L',
    options: choices({ profit: 'Profit', loss: 'Loss', breakeven: 'Breakeven' }),
    clearable: true,
    address: 'read',
  },
  { name: 'tradeStatus', label: 'Status', options: choices({ open: 'Open', closed: 'Closed' }), clearable: true },
  {
    name: 'enableMarket',
    label: 'Market',
    options: choices({ nifty_50: 'Nifty 50', bank_nifty: 'Bank Nifty', sensex: 'Sensex' }),
    clearable: true,
    address: 'written',
  },
  {
    name: 'for',
    label: 'Date',
    options: choices({ today: 'Today', yesterday: 'Yesterday' }),
    clearable: true,
    address: 'written',
    addressKey: 'dateFor',
    replaces: ['from', 'to'],
  },
  { name: 'from', label: 'From Date', kind: 'date', clearable: true, paired: true, replaces: ['for'] },
  { name: 'to', label: 'To Date', kind: 'date', clearable: true, replaces: ['for'] },
  {
    name: 'pnlRangeFilter',
    label: 'P&L Range',
    options: [
      { label: '₹0 - ₹500', value: '0_500' },
      { label: '₹500 - ₹1,000', value: '500_1000' },
      { label: '₹1,000 - ₹2,000', value: '1000_2000' },
      { label: '₹2,000+', value: '2000_plus' },
    ],
    clearable: true,
  },
  {
    name: 'holdingTimeFilter',
    label: 'Holding Time',
    options: choices({
      lt_5: '< 5 min',
      '5_10': '5-10 min',
      '10_15': '10-15 min',
      '15_30': '15-30 min',
      '30_60': '30-60 min',
      gt_60: '> 1 hr',
    }),
    clearable: true,
  },
  {
    name: 'botTypeId',
    label: 'Market Type',
    options: markets.filter(({ status }) => status).map(({ key, name }) => ({ value: key, label: name })),
    clearable: true,
    address: 'written',
  },
  {
    name: 'dataQuality',
    label: 'Data Quality',
    options: choices({
      has_minmax: 'Has Min/Max Data',
      missing_minmax: 'Missing Min/Max Data',
      missing_bot: 'Missing Bot',
      missing_user: 'Missing User',
      missing_logs: 'Missing Logs',
      missing_derivative: 'Missing Derivative',
    }),
    clearable: true,
    address: 'written',
  },
]
