import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { userName } from '@/shared/formats/userNames'
import { choices, type FilterField } from '@/shared/forms/fields'
import type { MarketType } from '@/types/market'
import type { AdminBotFilters } from '@/types/remote/admin/bots'

async function searchOwners(text: string, chosen?: number | null) {
  const { data } = await remoteCall('admin', 'getUsersWithBots', {
    search: text || undefined,
    selectedId: chosen ?? undefined,
    limit: 100,
  })
  return recordsOf(data).map((user) => ({ value: user.id, label: userName(user), caption: user.email ?? undefined }))
}

const either = (yes: string, no: string) => choices({ true: yes, false: no })

const fieldsFor = (markets: readonly MarketType[]): FilterField<AdminBotFilters>[] => [
  { name: 'search', label: 'Search', kind: 'search', placeholder: 'Search bot, ID or owner...', wait: 350, wide: true },
  { name: 'userId', label: 'Owner', search: searchOwners, searchRest: 500, clearable: true },
  {
    name: 'statusFilter',
    label: 'Status',
    all: 'All Status',
    options: either('Active', 'Inactive'),
    addressKey: 'status',
  },
  {
    name: 'enableMarket',
    label: 'Market',
    all: 'All Markets',
    options: markets.map(({ key, name }) => ({ value: key, label: name })),
    addressKey: 'market',
  },
  { name: 'isLiveFilter', label: 'Mode', all: 'Live + Paper', options: either('Live', 'Paper'), addressKey: 'live' },
  {
    name: 'safeModeFilter',
    label: 'Safe mode',
    all: 'All Safe Mode',
    options: either('Safe Mode On', 'Safe Mode Off'),
    addressKey: 'safe',
  },
  {
    name: 'pnlFilter',
    label: 'P&L',
    all: 'All P&L',
    options: choices({ profit: 'In Profit', loss: 'In Loss', breakeven: 'Break Even' }),
    addressKey: 'pnl',
  },
  { name: 'hasTrade', label: 'Trades', all: 'All Trades', options: either('Has Trades', 'No Trades') },
  {
    name: 'userSubscriptionFilter',
    label: 'Plan',
    all: 'All Plans',
    options: choices({ paid: 'Paid', free: 'Free' }),
    addressKey: 'plan',
  },
  {
    name: 'for',
    label: 'Date',
    all: 'Any Date',
    options: choices({ today: 'Traded Today', yesterday: 'Traded Yesterday' }),
    addressKey: 'dateFor',
    replaces: ['from', 'to'],
  },
  { name: 'from', label: 'From date', kind: 'date', paired: true, replaces: ['for'] },
  { name: 'to', label: 'To date', kind: 'date', replaces: ['for'] },
  {
    name: 'includeLockedInactiveUsers',
    label: 'Include locked / inactive users',
    kind: 'switch',
    wide: true,
    addressKey: 'includeLocked',
  },
]

/** The filters of the list. The address of the screen holds them all. */
export const botFilters = (markets: readonly MarketType[]) =>
  fieldsFor(markets).map((field): FilterField<AdminBotFilters> => ({ ...field, address: 'written' }))
