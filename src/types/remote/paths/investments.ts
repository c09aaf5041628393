import type { ActionAnswer } from '../../api'
import type {
  AdminPlanDetailAnswer,
  AdminPlanFilters,
  AdminPlansAnswer,
  InvestmentAdminAccount,
  InvestmentPayout,
  InvestmentPlan,
  InvestmentPlanChange,
  InvestmentStats,
  InvestmentSummary,
  NewInvestmentAccount,
  NewInvestmentPlan,
  PlanDetailAnswer,
  SeatPurchaseAnswer,
  StaffInvestmentPlan,
} from '../../investment'
import type { Data } from '../answers'

/** Requests of users about investment plans and their own investments. */
export interface InvestmentPaths {
  'GET /investment-plans': () => Data<InvestmentPlan[]>
  'GET /investment-plans/:id': () => Data<PlanDetailAnswer>
  'POST /investment-plans/:id/purchase': (order: { seat_count: number }) => Data<SeatPurchaseAnswer>
  'GET /my-investments': () => Data<InvestmentSummary>
  'GET /my-investments/payouts': () => Data<InvestmentPayout[]>
  'POST /my-investments/payouts/:id/withdraw': () => ActionAnswer & Data<ActionAnswer>
}

/** The plan as it is after a step, such as publishing it. */
type PlanAnswer = Data<{ plan?: StaffInvestmentPlan }>

export interface AdminInvestmentPaths {
  'GET /admin/investment-plans': (query: AdminPlanFilters) => Data<AdminPlansAnswer>
  'POST /admin/investment-plans': (plan: NewInvestmentPlan) => PlanAnswer
  'GET /admin/investment-plans/stats': () => Data<InvestmentStats>
  'GET /admin/investment-plans/:id': () => Data<AdminPlanDetailAnswer>
  'PUT /admin/investment-plans/:id': (change: InvestmentPlanChange) => PlanAnswer
  'POST /admin/investment-plans/:id/duplicate': (copy: { name: string }) => PlanAnswer
  'POST /admin/investment-plans/:id/publish': () => PlanAnswer
  'POST /admin/investment-plans/:id/cancel': () => PlanAnswer
  'POST /admin/investment-plans/:id/deploy': (order: { fill_with_admin_seats: boolean }) => PlanAnswer
  'POST /admin/investment-plans/:id/payouts/initiate': () => unknown
  'GET /admin/investment-accounts': () => Data<InvestmentAdminAccount[]>
  'POST /admin/investment-accounts': (account: NewInvestmentAccount) => Data<{ account?: InvestmentAdminAccount }>
}
