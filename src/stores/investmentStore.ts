import { defineStore } from 'pinia'
import { computed, reactive, ref, shallowRef, toRef } from 'vue'
import { apiService } from '@/app/apiService'
import { toNumber } from '@/shared/formatters'
import { newestOnly, sessionGuard } from '@/shared/sessionGuard'
import type { Numeric } from '@/types/api'
import type {
  AdminPlanDetailAnswer,
  AdminPlanFilters,
  AdminPlansAnswer,
  InvestmentAdminAccount,
  InvestmentPayout,
  InvestmentPlanChange,
  InvestmentPlanStats,
  InvestmentSeat,
  InvestmentStats,
  InvestmentSummary,
  InvestmentTotals,
  MyPlanStats,
  NewInvestmentAccount,
  NewInvestmentPlan,
  PlanDetailAnswer,
  SeatPurchaseAnswer,
  StaffInvestmentPlan,
} from '@/types/investment'
import { busyFlag } from './busyFlag'
import { holdsUserData } from './userData'

const PLANS = '/v1/investment-plans'
const MINE = '/v1/my-investments'
const ADMIN_PLANS = '/v1/admin/investment-plans'
const ADMIN_ACCOUNTS = '/v1/admin/investment-accounts'

/** Every load, and what the store says when it fails. */
const LOADS = {
  plans: 'Failed to load investment plans',
  planDetail: 'Failed to load plan details',
  myInvestments: 'Failed to load investments',
  myPayouts: 'Failed to load payouts',
  adminPlans: 'Failed to load admin plans',
  adminPlanDetail: 'Failed to load admin plan details',
  adminStats: null,
  adminAccounts: null,
} as const
type Load = keyof typeof LOADS

type PlanAnswer = { plan?: StaffInvestmentPlan } | null
type Figures = Record<string, number>

/** They are added up: as texts they would be strung together. */
const figuresIn = (answer?: Record<string, Numeric> | null): Figures =>
  Object.fromEntries(Object.entries(answer ?? {}).map(([id, figure]) => [id, toNumber(figure)]))

/** What users and staff see of the investment plans. Failures reach the caller as they are. */
export const useInvestmentStore = defineStore('investment', () => {
  /** Of the user's list or of the staff's, whichever was loaded last. */
  const plans = shallowRef<StaffInvestmentPlan[]>([])
  const mySeats = shallowRef<InvestmentSeat[]>([])
  const myPayouts = shallowRef<InvestmentPayout[]>([])
  const adminAccounts = shallowRef<InvestmentAdminAccount[]>([])
  /** The user's own totals. */
  const stats = shallowRef<InvestmentTotals | null>(null)
  /** Those of the whole service, which only staff see. */
  const adminStats = shallowRef<InvestmentStats | null>(null)
  const planStats = shallowRef<Record<string, InvestmentPlanStats>>({})
  const myPlanStats = shallowRef<Record<string, MyPlanStats>>({})
  const botPnls = shallowRef<Figures>({})
  const botInvestments = shallowRef<Figures>({})
  const botTradeCounts = shallowRef<Figures>({})
  const botProfitTrades = shallowRef<Figures>({})
  const botLossTrades = shallowRef<Figures>({})
  const botOpenTrades = shallowRef<Figures>({})
  const botUserPnls = shallowRef<Figures>({})
  const error = ref<string | null>(null)

  /** Which loads are running, each by itself. */
  const busy = reactive<Record<Load, boolean>>({
    plans: false,
    planDetail: false,
    myInvestments: false,
    myPayouts: false,
    adminPlans: false,
    adminPlanDetail: false,
    adminStats: false,
    adminAccounts: false,
  })
  const loading = computed(() => Object.values(busy).some(Boolean))
  const openPlans = computed(() => plans.value.filter(({ status }) => status === 'open'))
  const deployedPlans = computed(() => plans.value.filter(({ status }) => status === 'deployed'))

  const marks = new Map<Load, ReturnType<typeof busyFlag>>()
  const newestPlans = newestOnly()
  const newestInvestments = newestOnly()
  const newestPayouts = newestOnly()
  const newestStats = newestOnly()
  const newestAccounts = newestOnly()

  async function load<Answer>(
    name: Load,
    path: string,
    isWanted: () => boolean = sessionGuard(),
    params?: object,
  ): Promise<Answer | null> {
    const whileBusy = marks.get(name) ?? busyFlag(toRef(busy, name))
    marks.set(name, whileBusy)
    return whileBusy(async () => {
      try {
        return (await apiService.get<Answer | null>(path, { params })).data
      } catch (failure) {
        const text = LOADS[name]
        if (text && isWanted()) error.value = text
        throw failure
      }
    })
  }

  async function fetchPlans(): Promise<void> {
    const isNewest = newestPlans()
    const answer = await load<StaffInvestmentPlan[]>('plans', PLANS, isNewest)
    if (isNewest()) plans.value = answer ?? []
  }

  const fetchPlanDetail = async (id: number) => (await load<PlanDetailAnswer>('planDetail', `${PLANS}/${id}`)) ?? {}

  const purchaseSeats = async (id: number, seat_count: number) =>
    (await apiService.post<SeatPurchaseAnswer | null>(`${PLANS}/${id}/purchase`, { seat_count })).data ?? {}

  async function fetchMyInvestments(): Promise<InvestmentTotals | undefined> {
    const isNewest = newestInvestments()
    const answer = (await load<InvestmentSummary>('myInvestments', MINE, isNewest)) ?? {}
    if (isNewest()) holdInvestments(answer)
    return answer.stats
  }

  function holdInvestments(answer: InvestmentSummary): void {
    mySeats.value = answer.seats ?? []
    stats.value = answer.stats ?? null
    myPlanStats.value = answer.plan_stats ?? {}
    botPnls.value = figuresIn(answer.bot_pnls)
    botInvestments.value = figuresIn(answer.bot_investments)
    botTradeCounts.value = figuresIn(answer.bot_trade_counts)
    botProfitTrades.value = figuresIn(answer.bot_profit_trades)
    botLossTrades.value = figuresIn(answer.bot_loss_trades)
    botOpenTrades.value = figuresIn(answer.bot_open_trades)
    botUserPnls.value = figuresIn(answer.bot_user_pnls)
  }

  async function fetchMyPayouts(): Promise<void> {
    const isNewest = newestPayouts()
    const answer = await load<InvestmentPayout[]>('myPayouts', `${MINE}/payouts`, isNewest)
    if (isNewest()) myPayouts.value = answer ?? []
  }

  /** Tells whether it was done: not every refusal comes as a failure. */
  async function withdrawPayout(id: number): Promise<boolean> {
    const answer = await apiService.post<{ success?: boolean } | null>(`${MINE}/payouts/${id}/withdraw`)
    return (answer.data?.success ?? answer.success) === true
  }

  async function fetchAdminPlans(filters: AdminPlanFilters = {}): Promise<void> {
    const isNewest = newestPlans()
    const answer = await load<AdminPlansAnswer>('adminPlans', ADMIN_PLANS, isNewest, filters)
    if (!isNewest()) return
    plans.value = answer?.plans ?? []
    planStats.value = answer?.stats ?? {}
  }

  const fetchAdminPlanDetail = async (id: number) =>
    (await load<AdminPlanDetailAnswer>('adminPlanDetail', `${ADMIN_PLANS}/${id}`)) ?? {}

  /** Asks for a step in a plan's life and gives back the plan that came of it. */
  const planAfter = async (path: string, body?: object) =>
    (await apiService.post<PlanAnswer>(`${ADMIN_PLANS}${path}`, body)).data?.plan

  const duplicatePlan = (id: number, name: string) => planAfter(`/${id}/duplicate`, { name })
  const createPlan = (plan: NewInvestmentPlan) => planAfter('', plan)
  const publishPlan = (id: number) => planAfter(`/${id}/publish`)
  const cancelPlan = (id: number) => planAfter(`/${id}/cancel`)
  const deployPlan = (id: number, fillWithAdminSeats = false) =>
    planAfter(`/${id}/deploy`, { fill_with_admin_seats: fillWithAdminSeats })

  const updatePlan = async (id: number, change: InvestmentPlanChange) =>
    (await apiService.put<PlanAnswer>(`${ADMIN_PLANS}/${id}`, change)).data?.plan

  const initiatePayouts = async (id: number) =>
    (await apiService.post<unknown>(`${ADMIN_PLANS}/${id}/payouts/initiate`)).data

  async function fetchAdminStats(): Promise<InvestmentStats | null> {
    const isNewest = newestStats()
    const answer = await load<InvestmentStats>('adminStats', `${ADMIN_PLANS}/stats`, isNewest)
    if (isNewest()) adminStats.value = answer
    return answer
  }

  async function fetchAdminAccounts(): Promise<void> {
    const isNewest = newestAccounts()
    const answer = await load<InvestmentAdminAccount[]>('adminAccounts', ADMIN_ACCOUNTS, isNewest)
    if (isNewest()) adminAccounts.value = answer ?? []
  }

  const createAdminAccount = async (account: NewInvestmentAccount) =>
    (await apiService.post<{ account?: InvestmentAdminAccount } | null>(ADMIN_ACCOUNTS, account)).data?.account

  function forget(): void {
    holdInvestments({})
    plans.value = []
    planStats.value = {}
    myPayouts.value = []
    adminAccounts.value = []
    adminStats.value = null
    error.value = null
  }

  holdsUserData(forget, { outlivesSignOut: true })

  return {
    plans,
    mySeats,
    myPayouts,
    adminAccounts,
    stats,
    adminStats,
    planStats,
    myPlanStats,
    botPnls,
    botInvestments,
    botTradeCounts,
    botProfitTrades,
    botLossTrades,
    botOpenTrades,
    botUserPnls,
    busy,
    loading,
    error,
    openPlans,
    deployedPlans,
    fetchPlans,
    fetchPlanDetail,
    purchaseSeats,
    fetchMyInvestments,
    fetchMyPayouts,
    withdrawPayout,
    fetchAdminPlans,
    fetchAdminPlanDetail,
    duplicatePlan,
    createPlan,
    updatePlan,
    publishPlan,
    deployPlan,
    cancelPlan,
    initiatePayouts,
    fetchAdminStats,
    fetchAdminAccounts,
    createAdminAccount,
  }
})
