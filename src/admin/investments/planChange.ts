import { toNumber } from '@/shared/formats/formatters'
import { changedIn, withChanges } from '@/shared/forms/changes'
import type { Field, FieldValues } from '@/shared/forms/fields'
import type {
  InvestmentAdminAccount,
  InvestmentPlanChange,
  InvestmentSeatMode,
  StaffInvestmentPlan,
} from '@/types/investment'
import { accountOptions } from './accountName'

/** A plan's values in its form. An emptied number field holds null. */
export interface PlanForm extends FieldValues {
  name: string
  description: string
  total_budget: number | null
  seat_count: number | null
  seat_cost: number | null
  max_seats_per_bot: number | null
  seat_count_mode: InvestmentSeatMode
  is_paper: boolean
  investment_admin_account_id: number | null
}

export const formOf = (plan: StaffInvestmentPlan): PlanForm => ({
  name: plan.name,
  description: plan.description ?? '',
  total_budget: toNumber(plan.total_budget),
  seat_count: plan.total_seats,
  seat_cost: toNumber(plan.seat_cost),
  max_seats_per_bot: plan.max_seats_per_bot ?? null,
  seat_count_mode: plan.seat_count_mode ?? 'budget_derived',
  is_paper: plan.is_paper,
  investment_admin_account_id: plan.admin_account?.id ?? null,
})

const aboveZero = [(value: unknown) => toNumber(value) > 0 || 'Must be greater than 0']
const isExplicit = ({ seat_count_mode }: FieldValues) => seat_count_mode === 'explicit'

const TEXTS: readonly Field[] = [
  {
    name: 'name',
    label: 'Plan Name',
    rules: [(name: string) => Boolean(name.trim()) || 'Plan name is required'],
  },
  { name: 'description', label: 'Description', kind: 'textarea' },
]

const KIND: readonly Field[] = [
  {
    name: 'seat_count_mode',
    label: 'Seat Count Mode',
    options: [
      { label: 'Budget Derived', value: 'budget_derived' },
      { label: 'Explicit Count', value: 'explicit' },
    ],
  },
  { name: 'is_paper', label: 'Paper Trading', kind: 'switch' },
]

const amounts = (seatCost: string, accounts: readonly InvestmentAdminAccount[]): Field[] => [
  { name: 'seat_count', label: 'Total Seats', kind: 'number', rules: aboveZero, when: isExplicit },
  { name: 'total_budget', label: 'Total Budget', kind: 'number', rules: aboveZero, when: (form) => !isExplicit(form) },
  { name: 'seat_cost', label: seatCost, kind: 'number', rules: aboveZero },
  { name: 'max_seats_per_bot', label: 'Max Seats Per Bot', kind: 'number' },
  { name: 'investment_admin_account_id', label: 'Admin Account', options: accountOptions(accounts) },
]

/** The form's fields. The seat count mode and paper trading can be changed only in the plan's own view. */
export const fieldsFor = (inPlanView: boolean, accounts: readonly InvestmentAdminAccount[]) => ({
  texts: TEXTS,
  figures: inPlanView ? [...KIND, ...amounts('Seat Cost (₹)', accounts)] : amounts('Seat Cost', accounts),
})

/**
 * Lays the changes of a form over the plan as the service holds it now. The seat count mode, the seat count and the
 * budget are changed together, since the mode decides which of the two counts.
 */
export function withPlanChanges(present: PlanForm, edited: PlanForm, before: PlanForm): PlanForm {
  const { seat_count_mode, seat_count, total_budget } = edited
  const size = { seat_count_mode, seat_count, total_budget }
  const isSizeChanged = Object.keys(changedIn(size, before)).length > 0
  const changed = withChanges(present, edited, before)
  return isSizeChanged ? { ...changed, ...size } : changed
}

/**
 * The change to send for a form. Where no account is chosen, the list sends null, which leaves the plan without one;
 * the plan's own view sends no account, so that the plan keeps the one it has.
 */
export function changeIn(form: PlanForm, inPlanView: boolean): InvestmentPlanChange {
  const { name, description, seat_cost, max_seats_per_bot, is_paper, seat_count_mode } = form
  const { seat_count, total_budget, investment_admin_account_id } = form
  const size = isExplicit(form) ? { seat_count } : { total_budget }
  if (!inPlanView) return { name, description, seat_cost, max_seats_per_bot, investment_admin_account_id, ...size }
  return {
    name,
    description,
    seat_cost,
    is_paper,
    max_seats_per_bot,
    ...size,
    seat_count_mode,
    ...(investment_admin_account_id !== null && { investment_admin_account_id }),
  }
}
