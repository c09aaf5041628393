import { ROLE_OPTIONS } from '@/shared/catalogues/userRoles'
import { choices, type FilterField } from '@/shared/forms/fields'
import type { SubscriptionPlan } from '@/types/plan'
import type { UserFilters } from '@/types/user'

const STAGES = [
  '0% Not Started',
  '13% Created',
  '25% Bot Active',
  '38% Safe Mode',
  '50% Demat',
  '63% Token Valid',
  '75% Subscribed',
  '88% First Trade',
  '100% Complete',
]
const WIN_RATES = ['100', '76-99', '51-75', '26-50', '1-25', '0']

const ORDERS = {
  id: 'ID',
  name: 'Name',
  created_at: 'Created',
  onboardingProgress: 'Setup %',
  totalTrades: 'Trades',
  totalPnL: 'P&L',
  activeBots: 'Bots',
  winRate: 'Win %',
}

const yesOrNo = (no: string, yes: string) => [
  { label: no, value: false },
  { label: yes, value: true },
]

export const userFilters = (plans: readonly SubscriptionPlan[]): FilterField<UserFilters>[] => [
  { name: 'search', label: 'Search', kind: 'search', placeholder: 'Search...' },
  { name: 'role', label: 'Role', all: 'All Roles', options: ROLE_OPTIONS },
  {
    name: 'planId',
    label: 'Plan',
    all: 'All Plans',
    options: plans.map(({ id, name }) => ({ label: name, value: id })),
  },
  { name: 'planType', label: 'Plan type', all: 'All Types', options: choices({ free: 'Free', paid: 'Paid' }) },
  { name: 'locked', label: 'Status', all: 'All Status', options: yesOrNo('Active', 'Locked') },
  { name: 'inactiveForWeek', label: 'Inactive', all: 'All Inactive', options: yesOrNo('Not Inactive', 'Inactive') },
  {
    name: 'pnlFilter',
    label: 'P&L',
    all: 'All P&L',
    options: choices({ profit: 'In Profit', loss: 'In Loss', neutral: 'Break Even' }),
  },
  {
    name: 'onboarding',
    label: 'Setup',
    all: 'All Setup',
    options: STAGES.map((label, done) => ({ label, value: String(done) })).reverse(),
  },
  {
    name: 'activeBots',
    label: 'Bots',
    all: 'All Bots',
    options: choices({ has: 'Has Active', none: 'No Active' }),
    address: 'read',
  },
  {
    name: 'liveBots',
    label: 'Live bots',
    all: 'All Live Bots',
    options: choices({ has: 'Has Live', none: 'No Live' }),
  },
  { name: 'hasTrades', label: 'Trades', all: 'All Trades', options: choices({ has: 'Has Trades', none: 'No Trades' }) },
  {
    name: 'liveTrades',
    label: 'Live trades',
    all: 'All Live Trades',
    options: choices({ has: 'Has Live', none: 'No Live' }),
  },
  {
    name: 'todayTrades',
    label: 'Today',
    all: 'All Time',
    options: choices({ has: 'Today Trades', none: 'Not Today' }),
  },
  {
    name: 'activeUser',
    label: 'Activity',
    all: 'All Activity',
    options: choices({ has: 'Active (7d)' }),
    address: 'read',
  },
  { name: 'activeToday', label: 'Login', all: 'All Login', options: choices({ has: 'Logged In Today' }) },
  {
    name: 'winRate',
    label: 'Win rate',
    all: 'All Win Rates',
    options: WIN_RATES.map((value) => ({ label: `${value}%`, value })),
  },
  {
    name: 'sortBy',
    label: 'Sort by',
    initial: 'id',
    counts: false,
    unlabelled: true,
    options: Object.entries(ORDERS).map(([value, label]) => ({ label: `Sort: ${label}`, value })),
  },
  {
    name: 'sortOrder',
    label: 'Order',
    initial: 'desc',
    counts: false,
    unlabelled: true,
    options: choices({ desc: 'Desc', asc: 'Asc' }),
  },
]
