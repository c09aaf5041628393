import { computed, ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { useLoad } from '@/shared/loads/useLoad'
import { useAuthStore } from '@/stores/authStore'
import { useBotListStore } from '@/stores/botListStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { Trade } from '@/types/trade'
import { quotesIn } from '../dashboard/indexCards'
import { useDashboardLoads } from '../useDashboardLoads'
import { getNextMarketHolidays } from '../widgets/holidays'
import { bucketsIn, type StripScope } from '../widgets/infoStrip'
import { nextHoliday, pnlOf } from './figures'

const SCOPE_KEY = 'dashboard_v2_scope'
const MOST_OPEN_TRADES = 1000
const LATEST_TRADES = 10

const UNAVAILABLE = 'Could not load your account snapshot. Check your connection and retry.'

const isOpen = ({ isOrderClosed }: Trade) => !isOrderClosed

const byHighest = <Row>(rows: readonly Row[], valueOf: (row: Row) => number): Row[] =>
  [...rows].sort((one, other) => valueOf(other) - valueOf(one))

/**
 * Loads what the second dashboard shows: what both dashboards share, the bots, all open positions and the latest
 * trades.
 */
export function useDashboardV2Data() {
  const auth = useAuthStore()
  const botList = useBotListStore()
  const trades = useTradeListStore()

  const scope = ref<StripScope>(localStorage.getItem(SCOPE_KEY) === 'overall' ? 'overall' : 'today')
  /** The period that was pressed last. Until its figures are there, `scope` names the period that is shown. */
  let wanted = scope.value
  const snapshot = computed(() => auth.AccountSnapshot)
  const periodOf = (chosen: StripScope) => (chosen === 'today' ? 'today' : undefined)

  const {
    data: loadedOpen,
    failed: openFailed,
    load: loadOpenTrades,
  } = useLoad(
    async () => {
      if (await trades.fetchOpenTrades(1, MOST_OPEN_TRADES, true)) return trades.items.filter(isOpen)
      throw new Error('No answer with the open trades')
    },
    // The store has logged the failure.
    { initial: [], immediate: false, report: 'none', failureText: 'Your open positions could not be loaded' },
  )
  /**
   * After a failure, the open trades that the shared list still holds. It may be another screen's list, with closed
   * trades.
   */
  const openTrades = computed(() => (openFailed.value ? trades.items.filter(isOpen) : loadedOpen.value))

  const {
    data: recentTrades,
    failed: recentFailed,
    load: loadRecentTrades,
  } = useLoad(async () => recordsOf((await remoteCall('trade', 'tradeList', { perPage: LATEST_TRADES })).data), {
    initial: [],
    immediate: false,
    label: '[DashboardV2] recent trades failed',
    failureText: 'Your latest trades could not be loaded',
  })

  const botsFailed = ref(false)
  async function loadBots(): Promise<boolean> {
    botList.setFilters({ dateFor: 'today' })
    const areLoaded = await botList.fetchBots(true)
    botsFailed.value = !areLoaded
    return areLoaded
  }

  const { data: holiday, load: loadHoliday } = useLoad(
    async () => nextHoliday((await getNextMarketHolidays()).holidays),
    { initial: undefined, immediate: false, label: '[DashboardV2] holidays failed' },
  )

  const { updatedAt, hasFailed, report, reload, ...shared } = useDashboardLoads({
    own: [loadBots, loadOpenTrades, loadRecentTrades, loadHoliday],
    // A summary with a strip tells the figures of both periods.
    period: () => (snapshot.value?.dashboardStrip ? 'today' : periodOf(wanted)),
  })

  /**
   * Shows another period. Without the strip its figures have to be asked for, and its name appears together with them.
   */
  async function setScope(next: StripScope): Promise<void> {
    localStorage.setItem(SCOPE_KEY, next)
    wanted = next
    const isThere = Boolean(snapshot.value?.dashboardStrip) || (await auth.fetchDashboard(periodOf(next)))
    if (wanted !== next) return
    if (isThere) scope.value = next
    else wanted = scope.value
  }

  const activeStrip = computed(() => bucketsIn(snapshot.value ?? {}, scope.value))
  return {
    ...shared,
    scope,
    snapshot,
    holiday,
    error: computed(() => (hasFailed.value && !snapshot.value ? UNAVAILABLE : null)),
    lastUpdatedAt: updatedAt,
    report,
    activeStrip,
    deployedCapital: computed(() => toNumber(activeStrip.value.unbooked?.capital)),
    marketTicks: computed(() => quotesIn(snapshot.value?.market)),
    botsFailed,
    bots: computed(() => byHighest(botList.items, (bot) => toNumber(bot.netProfitAndLoss))),
    botsActiveCount: computed(
      () => snapshot.value?.activeBotsCount ?? botList.items.filter(({ status }) => status).length,
    ),
    botsTotalCount: computed(() => snapshot.value?.botsCount ?? botList.items.length),
    totalOpenTrades: computed(() => snapshot.value?.totalOpenTrades ?? openTrades.value.length),
    openTradesSorted: computed(() => byHighest(openTrades.value, pnlOf)),
    openTradesPnl: computed(() => openTrades.value.reduce((sum, trade) => sum + pnlOf(trade), 0)),
    openFailed,
    recentTradesSorted: computed(() => byHighest(recentTrades.value, ({ id }) => toNumber(id))),
    recentFailed,
    refresh: reload,
    setScope,
  }
}
