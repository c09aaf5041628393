import { until } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { isRealtimeConnected } from '@/app/realtime'
import { remoteCall } from '@/app/remoteCall'
import { useChannel } from '@/app/useChannel'
import { tellDataAge } from '@/shared/loads/dataAge'
import { sharedAnswers } from '@/shared/loads/sharedAnswers'
import { useLoad } from '@/shared/loads/useLoad'
import { usePolling } from '@/shared/loads/usePolling'
import { isSeen } from '@/shared/page/pageSight'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { Trade } from '@/types/trade'
import { logsOf } from '../widgets/logs/logRecord'

const none: Trade | null = null

/** Without a live connection, an open trade is asked for this often, in milliseconds. */
const POLL_PERIOD = 5000
/** After so many milliseconds without new figures, the frame says how old they are. */
const LATE_AFTER = 15_000

/** Finds the id of the newest event: ids rise with time. */
const newestOf = (trade: Trade) => Math.max(0, ...logsOf(trade).map((log) => log.id ?? 0))

/**
 * Loads the trade with this id, and never shows another one. A trade that a list holds is there at once; the details
 * that only its own page shows follow.
 */
export function useTradeRecord(id: number, isEnterprise: boolean) {
  const store = useTradeListStore()
  /** Whether the record has come with everything that the service knows of it. */
  const isWhole = ref(false)
  /** The last figures that the live line has brought since a request was sent: its answer may be older. */
  let newer: Trade | undefined
  const withNewer = (trade: Trade): Trade => (trade.isOrderClosed ? trade : { ...trade, ...newer, logs: trade.logs })

  async function fetchTrade(): Promise<Trade | null> {
    newer = undefined
    const trade = isEnterprise
      ? (await remoteCall('enterprise-trade', 'tradeView', { data: { tradeId: id } })).data
      : await store.fetchTradeById(id)
    if (!trade || Number(trade.id) !== id) throw new Error('The answer does not hold the trade')
    isWhole.value = true
    return withNewer(trade)
  }

  const { data, loading, failed, load } = useLoad(fetchTrade, {
    initial: none,
    immediate: false,
    // The store logs its own failures.
    report: isEnterprise ? 'log' : 'none',
    label: 'Error fetching enterprise trade:',
    failureText: 'This trade could not be loaded',
  })

  if (id > 0) {
    const held = isEnterprise ? undefined : [store.selectedTrade, ...store.items].find((trade) => trade?.id === id)
    if (held) {
      store.selectTrade(held)
      data.value = held
      isWhole.value = Boolean(held.derivativeTimeLogs ?? held.baseDerivativeTimeLogs)
    }
    // The held record may be old: a list or an earlier visit may have left the trade open long ago.
    if (!isWhole.value || held?.isOrderClosed === false) void load({ silent: isWhole.value })
  }

  const auth = useAuthStore()
  const isOpen = computed(() => data.value?.isOrderClosed === false)
  const isOwn = computed(() => String(data.value?.userId ?? auth.user.id) === String(auth.user.id))

  /**
   * The trade's channel. Only an open trade has one, and only for its owner; trades of the enterprise server have none.
   */
  const channel = () => (!isEnterprise && isOpen.value && isOwn.value ? `trades.open.${auth.user.id}` : null)

  const hasJoined = ref(false)
  watch(isRealtimeConnected, () => (hasJoined.value = false), { flush: 'sync' })
  const needsPolling = computed(() => isOpen.value && !hasJoined.value && auth.AccountSnapshot?.isMarketOpen !== false)
  const updatedAt = ref(Date.now())
  watch(data, () => (updatedAt.value = Date.now()))
  /** Brings the trade up to date in the background. Callers at the same moment share one request. */
  const catchUp = sharedAnswers(() => load({ silent: true }))
  usePolling(() => needsPolling.value && catchUp(), { every: POLL_PERIOD })
  watch(isSeen, (seen) => {
    if (seen && isOpen.value && !needsPolling.value) void catchUp()
  })
  tellDataAge(() => (needsPolling.value ? { updatedAt: updatedAt.value, lateAt: updatedAt.value + LATE_AFTER } : null))

  /** Events that came before this are lost: the trade may have been closed. */
  async function joined(): Promise<void> {
    hasJoined.value = true
    // What isn't shown yet comes with the first load, which is not overtaken.
    await until(loading).toBe(false)
    void load({ silent: true })
  }

  /** Takes a trade's figures from an event. Its prices over time and what the bot saw come only with a load. */
  function follow({ trade }: { trade?: Trade }): void {
    const held = data.value
    if (trade?.id !== id || held?.isOrderClosed !== false) return
    newer = trade
    data.value = { ...held, ...trade, logs: held.logs }
    if (isSeen.value && isWhole.value && newestOf(trade) > newestOf(held)) void load({ silent: true })
  }

  useChannel(
    channel,
    {
      '.trade.updated': follow,
      '.trade.closed': ({ trade }: { trade?: Trade }) => {
        if (trade?.id === id) void load({ silent: true })
      },
    },
    { joined },
  )

  /**
   * Marks the trade as closed once the service has confirmed that. The loads that follow only bring the figures: until
   * then, the price at which it was closed is unknown.
   */
  function setClosed(): void {
    if (data.value) data.value = { ...data.value, isOrderClosed: true, closeLtp: null }
  }

  return { trade: data, isOwn, isWhole, loading, failed, load, catchUp, setClosed }
}
