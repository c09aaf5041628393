import { choices, type FilterField } from '@/shared/forms/fields'
import type { AdminPlanFilters, InvestmentAdminAccount } from '@/types/investment'
import { accountOptions } from '../accountName'

const STATUSES = choices({
  draft: 'Draft',
  open: 'Open',
  deployed: 'Deployed',
  closed: 'Closed',
  cancelled: 'Cancelled',
})

/** The filters that show as tags. The two dates share one tag, that of the first date that is set. */
export const taggedIn = ({ date_from }: Partial<AdminPlanFilters>) => [
  'status',
  'is_paper',
  'investment_admin_account_id',
  'search',
  date_from ? 'date_from' : 'date_to',
]

export function planFilters(
  accounts: readonly InvestmentAdminAccount[],
  { date_from, date_to }: Partial<AdminPlanFilters>,
): FilterField<AdminPlanFilters>[] {
  const options = accountOptions(accounts)
  const created = { kind: 'date', group: 'created' } as const
  const period = () => `Date: ${date_from || '…'} – ${date_to || '…'}`
  return [
    {
      name: 'status',
      label: 'STATUS',
      placeholder: 'All',
      clearable: true,
      options: STATUSES,
      tag: (value) => `Status: ${value}`,
    },
    {
      name: 'is_paper',
      label: 'TYPE',
      placeholder: 'All',
      clearable: true,
      options: [
        { label: 'Paper', value: true },
        { label: 'Live', value: false },
      ],
      tag: (isPaper) => `Type: ${isPaper ? 'Paper' : 'Live'}`,
    },
    {
      name: 'investment_admin_account_id',
      label: 'ACCOUNT',
      placeholder: 'All',
      clearable: true,
      options,
      tag: (id) => `Account: ${options.find(({ value }) => value === id)?.label ?? `Account #${id}`}`,
    },
    {
      name: 'search',
      label: 'SEARCH',
      kind: 'search',
      placeholder: 'Search by name…',
      tag: (text) => `Search: "${text}"`,
    },
    { name: 'date_from', label: 'CREATED DATE', ...created, tag: period, clears: ['date_to'] },
    { name: 'date_to', label: 'to', ...created, tag: period },
  ]
}
