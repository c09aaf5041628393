import { defineStore } from 'pinia'
import { computed, reactive, ref, shallowRef, toRef } from 'vue'
import { pathCall } from '@/app/pathCall'
import { resultOf } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import type { Numeric } from '@/types/api'
import type {
  AdminPlanFilters,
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
  SeatPurchaseAnswer,
  StaffInvestmentPlan,
} from '@/types/investment'
import type { Data } from '@/types/remote/answers'
import { busyFlag } from './busyFlag'
import { holdsUserData } from './userData'

/** Settings of requests whose refusal concerns the caller alone, and signs nobody out. */
const OWN = { keepsSession: true }

/** The store's message when a load fails, by the load's name. With null the failure is only handed on. */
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

type Figures = Record<string, number>

/** Reads the figures as numbers. They are added up, and texts would be strung together. */
const figuresIn = (answer?: Record<string, Numeric> | null): Figures =>
  Object.fromEntries(Object.entries(answer ?? {}).map(([id, figure]) => [id, toNumber(figure)]))

/** The investment plans as users and staff see them. Failures reach the caller as they are. */
export const useInvestmentStore = defineStore('investment', () => {
  /** The user's list or the staff's, whichever was loaded last. */
  const plans = shallowRef<StaffInvestmentPlan[]>([])
  const mySeats = shallowRef<InvestmentSeat[]>([])
  const myPayouts = shallowRef<InvestmentPayout[]>([])
  const adminAccounts = shallowRef<InvestmentAdminAccount[]>([])
  /** The user's own totals. */
  const stats = shallowRef<InvestmentTotals | null>(null)
  /** The totals of the whole service, which only staff see. */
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

  /** Which loads are running. */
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
    ask: () => Promise<Data<Answer>>,
    isWanted: () => boolean = sessionGuard(),
  ): Promise<Answer | null> {
    const whileBusy = marks.get(name) ?? busyFlag(toRef(busy, name))
    marks.set(name, whileBusy)
    return whileBusy(async () => {
      try {
        return resultOf(await ask()) ?? null
      } catch (failure) {
        const text = LOADS[name]
        if (text && isWanted()) error.value = text
        throw failure
      }
    })
  }

  async function fetchPlans(): Promise<void> {
    const isNewest = newestPlans()
    const answer = await load('plans', () => pathCall('GET /investment-plans', OWN), isNewest)
    if (isNewest()) plans.value = recordsOf(answer)
  }

  const fetchPlanDetail = async (id: number) =>
    (await load('planDetail', () => pathCall('GET /investment-plans/:id', { at: { id }, ...OWN }))) ?? {}

  async function purchaseSeats(id: number, seat_count: number): Promise<SeatPurchaseAnswer> {
    const answer = await pathCall('POST /investment-plans/:id/purchase', { at: { id }, body: { seat_count }, ...OWN })
    return resultOf(answer) ?? {}
  }

  async function fetchMyInvestments(): Promise<InvestmentTotals | undefined> {
    const isNewest = newestInvestments()
    const answer = (await load('myInvestments', () => pathCall('GET /my-investments', OWN), isNewest)) ?? {}
    if (isNewest()) holdInvestments(answer)
    return answer.stats
  }

  function holdInvestments(answer: InvestmentSummary): void {
    mySeats.value = recordsOf(answer.seats)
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
    const answer = await load('myPayouts', () => pathCall('GET /my-investments/payouts', OWN), isNewest)
    if (isNewest()) myPayouts.value = recordsOf(answer)
  }

  /** Withdraws a payout. Tells whether that was done, since not every refusal comes as a failure. */
  async function withdrawPayout(id: number): Promise<boolean> {
    const answer = await pathCall('POST /my-investments/payouts/:id/withdraw', { at: { id }, ...OWN })
    return (resultOf(answer)?.success ?? answer.success) === true
  }

  async function fetchAdminPlans(filters: AdminPlanFilters = {}): Promise<void> {
    const isNewest = newestPlans()
    const answer = await load(
      'adminPlans',
      () => pathCall('GET /admin/investment-plans', { query: filters, ...OWN }),
      isNewest,
    )
    if (!isNewest()) return
    plans.value = recordsOf(answer?.plans)
    planStats.value = answer?.stats ?? {}
  }

  const fetchAdminPlanDetail = async (id: number) =>
    (await load('adminPlanDetail', () => pathCall('GET /admin/investment-plans/:id', { at: { id }, ...OWN }))) ?? {}

  /** Returns the plan as it is after a step, such as its publication. */
  const planIn = async (answer: Promise<Data<{ plan?: StaffInvestmentPlan }>>) => resultOf(await answer)?.plan

  const duplicatePlan = (id: number, name: string) =>
    planIn(pathCall('POST /admin/investment-plans/:id/duplicate', { at: { id }, body: { name }, ...OWN }))
  const createPlan = (plan: NewInvestmentPlan) =>
    planIn(pathCall('POST /admin/investment-plans', { body: plan, ...OWN }))
  const updatePlan = (id: number, change: InvestmentPlanChange) =>
    planIn(pathCall('PUT /admin/investment-plans/:id', { at: { id }, body: change, ...OWN }))
  const publishPlan = (id: number) =>
    planIn(pathCall('POST /admin/investment-plans/:id/publish', { at: { id }, ...OWN }))
  const cancelPlan = (id: number) => planIn(pathCall('POST /admin/investment-plans/:id/cancel', { at: { id }, ...OWN }))
  const deployPlan = (id: number, fill_with_admin_seats = false) =>
    planIn(pathCall('POST /admin/investment-plans/:id/deploy', { at: { id }, body: { fill_with_admin_seats }, ...OWN }))

  const initiatePayouts = (id: number) =>
    pathCall('POST /admin/investment-plans/:id/payouts/initiate', { at: { id }, ...OWN })

  async function fetchAdminStats(): Promise<InvestmentStats | null> {
    const isNewest = newestStats()
    const answer = await load('adminStats', () => pathCall('GET /admin/investment-plans/stats', OWN), isNewest)
    if (isNewest()) adminStats.value = answer
    return answer
  }

  async function fetchAdminAccounts(): Promise<void> {
    const isNewest = newestAccounts()
    const answer = await load('adminAccounts', () => pathCall('GET /admin/investment-accounts', OWN), isNewest)
    if (isNewest()) adminAccounts.value = answer ?? []
  }

  const createAdminAccount = async (account: NewInvestmentAccount) =>
    resultOf(await pathCall('POST /admin/investment-accounts', { body: account, ...OWN }))?.account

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
