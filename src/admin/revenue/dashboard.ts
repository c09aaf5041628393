import { isRecord } from '@/shared/answers/rows'
import { formatMoney, formatNumber, toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS } from '@/shared/formats/times'
import type { RecentUser, RevenueDashboardStats } from '@/types/revenue'
import type { Column } from '@/ui/columns'
import { revenueAmount } from '../plans/widgets/revenueAmount'

const NOTHING: RevenueDashboardStats = {
  gross_revenue_30d: 0,
  net_revenue_30d: 0,
  sales_30d: 0,
  customers_30d: 0,
  total_subscribers: 0,
  revenue_source: 'wallet',
  revenue_currency: 'INR',
  revenue_last_30_days: [],
  top_plans: [],
  recent_users: [],
}

const listOf = <Row>(rows?: Row[]): Row[] => (Array.isArray(rows) ? rows : [])

/**
 * Lays an answer over the figures that are known so far. Only plans and users are emptied where the answer lacks them.
 */
export function mergedStats(held: RevenueDashboardStats | null, answer: unknown): RevenueDashboardStats {
  if (!isRecord(answer)) throw new Error('The answer holds no figures')
  const given: Partial<RevenueDashboardStats> = answer
  const merged = { ...(held ?? NOTHING), ...given }
  return {
    ...merged,
    revenue_currency: merged.revenue_currency || NOTHING.revenue_currency,
    revenue_last_30_days: listOf(merged.revenue_last_30_days),
    top_plans: listOf(given.top_plans),
    recent_users: listOf(given.recent_users),
  }
}

const EXACT = { decimals: [0, 3] as [number, number] }
export const formatCount = (value: unknown) => formatNumber(value, EXACT)
export const formatCost = (value: unknown) => formatMoney(value, EXACT)

export function figuresOf(stats: RevenueDashboardStats) {
  const amount = (value: number) => revenueAmount(value, stats.revenue_currency)
  return [
    { label: 'Gross Revenue', value: amount(stats.gross_revenue_30d) },
    { label: 'Net Revenue', value: amount(stats.net_revenue_30d) },
    { label: 'Sales', value: formatCount(stats.sales_30d) },
    { label: 'Customers', value: formatCount(stats.customers_30d) },
    { label: 'Active Subscribers', value: formatCount(stats.total_subscribers) },
  ]
}

export const userColumns: Column<RecentUser>[] = [
  { name: 'name', label: 'User', caption: ({ email }) => email, to: ({ id }) => `/admin/users/${id}` },
  { name: 'plan_name', label: 'Plan' },
  {
    name: 'plan_cost',
    label: 'Plan Cost',
    num: true,
    format: (cost) => (toNumber(cost) > 0 ? formatCost(cost) : '—'),
  },
  { name: 'created_at', label: 'Joined', num: true, format: (_, user) => formatTime(user.created_at, TIME_FORMS.day) },
]
