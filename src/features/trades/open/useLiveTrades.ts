import { useTimeoutFn } from '@vueuse/core'
import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { isRealtimeConnected } from '@/app/realtime'
import { useChannel } from '@/app/useChannel'
import { tellDataAge } from '@/shared/loads/dataAge'
import { oneAtATime } from '@/shared/loads/oneAtATime'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { usePolling } from '@/shared/loads/usePolling'
import { isSeen } from '@/shared/page/pageSight'
import { endReload, reloadable } from '@/shared/steps/reloads'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { Trade } from '@/types/trade'
import { mergeTradeEvents, type TradeEvent } from './liveMerge'

const MOST_TRADES = 1000
/** Events are shown together every so many milliseconds: each change is painted, and scrolling needs that time. */
const GATHERED = 100
/**
 * The account's figures are asked for this often, in milliseconds, while trades move: the channel tells of trades
 * alone.
 */
const SNAPSHOT_PERIOD = 5000
/** A regular refresh leaves the account's figures out if they were asked for within so many milliseconds before it. */
const JUST_ASKED = SNAPSHOT_PERIOD / 2
/** Trades are asked for this often, in milliseconds, while the channel doesn't tell of them. */
const POLL_PERIOD = 5000
/** How many milliseconds the account's summary may take before the screen says that it is missing. */
const SUMMARY_PATIENCE = 2000
/** After so many milliseconds without new figures, the screen says how old they are. */
const LATE_AFTER = 15_000

/** Tells whether something has been so for a while: short interruptions are not worth a word. */
function lasting(condition: Ref<boolean>, milliseconds: number): Ref<boolean> {
  const isLasting = ref(false)
  const { start, stop } = useTimeoutFn(() => (isLasting.value = true), milliseconds, { immediate: false })
  watch(
    condition,
    (isMet) => {
      isLasting.value = false
      if (isMet) start()
      else stop()
    },
    { immediate: true, flush: 'sync' },
  )
  return isLasting
}

/**
 * The user's open trades in the shared list, kept current by loads and by the events of the trades' own channel.
 *
 * - `receive` gathers events and `apply` shows them together. A list that was loading meanwhile gets them too.
 * - `poll` looks every second for what the channel doesn't tell: the trades while it isn't joined, and the account's
 *   figures after trades have moved.
 * - Both kinds of figures report their own age when they stop being renewed (`tellDataAge`).
 */
export function useLiveTrades() {
  const auth = useAuthStore()
  const store = useTradeListStore()

  /** Without the account's summary nobody knows whether the market is open. */
  const lacksSummary = computed(() => !auth.AccountSnapshot)
  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  /** Whether the open trades have loaded. Until then the shared list holds what another screen has put there. */
  const loaded = ref(false)
  const failed = ref(false)
  const running = ref(0)
  const startLoad = newestOnly()
  let gone = false

  const hasJoined = ref(false)
  const isLive = computed(() => hasJoined.value && isRealtimeConnected())
  /** Whether a load that began after the channel was joined has succeeded: from then on events tell everything. */
  const isCaughtUp = ref(false)
  /** When the shown trades were last known to be right, in epoch milliseconds; 0 = not yet. */
  const knownAt = ref(0)
  let askedAt = 0
  /** Whether trades have moved, or a load has failed, since the account's figures were asked for. */
  let hasMoved = false
  /** Since when the account's figures have lagged behind the trades, in epoch milliseconds; 0 = they don't. */
  const behindSince = ref(0)
  const summaryAt = ref(Date.now())
  watch(
    () => auth.AccountSnapshot,
    () => {
      behindSince.value = 0
      summaryAt.value = Date.now()
    },
    { flush: 'sync' },
  )
  function fallBehind(): void {
    hasMoved = true
    behindSince.value ||= Date.now()
  }

  let waiting: TradeEvent[] = []
  let timer: ReturnType<typeof setTimeout> | undefined
  /** For each load under way, the events since it began: its answer may not know of them. */
  const sinceLoad = new Set<TradeEvent[]>()

  function cancelApplying(): void {
    clearTimeout(timer)
    timer = undefined
  }

  function apply(): void {
    cancelApplying()
    const events = waiting
    waiting = []
    store.items = mergeTradeEvents(store.items, events)
  }

  function receive(kind: TradeEvent['kind'], trade?: Trade | null): void {
    if (!trade) return
    const event = { kind, trade }
    fallBehind()
    if (isCaughtUp.value) knownAt.value = Date.now()
    for (const events of sinceLoad) events.push(event)
    if (!loaded.value) return
    waiting.push(event)
    timer ??= setTimeout(apply, GATHERED)
  }

  async function whileBusy(load: () => Promise<boolean>): Promise<boolean> {
    if (gone) return false
    running.value += 1
    const isDone = await load()
    running.value -= 1
    return isDone
  }

  async function fetchTrades(): Promise<boolean> {
    const isNewest = startLoad()
    const wasLive = isLive.value
    const events: TradeEvent[] = []
    sinceLoad.add(events)
    askedAt = Date.now()
    // Only the first load empties the list when it fails: later on the last good figures stay.
    const isDone = await store.fetchOpenTrades(1, MOST_TRADES, loaded.value)
    sinceLoad.delete(events)
    if (gone || !isNewest()) return false
    failed.value = !isDone
    if (!isDone) return false
    if (events.length) store.items = mergeTradeEvents(store.items, events)
    loaded.value = true
    knownAt.value = Date.now()
    isCaughtUp.value = wasLive && isLive.value
    return true
  }

  const { load: loadTrades, reload } = reloadable(() => whileBusy(fetchTrades), [])

  const loadSummary = (ask = () => auth.fetchDashboard()) =>
    whileBusy(async () => {
      const isDone = await ask()
      if (!isDone && auth.AccountSnapshot) fallBehind()
      return isDone
    })

  /** Loads the trades and the account's figures, whatever is under way. Tells whether both are up to date. */
  async function load(): Promise<boolean> {
    const results = await Promise.all([loadTrades(), loadSummary()])
    return results.every(Boolean)
  }

  /**
   * Asks for the account's figures, unless the screen has just opened after hours with a summary that is there already.
   */
  const refreshSnapshot = () =>
    loadSummary(async () => {
      const isOver = auth.AccountSnapshot && !isMarketOpen.value && !loaded.value
      if (isOver) return true
      return auth.followDashboard(JUST_ASKED)
    })

  /**
   * The loads that repeat by themselves. None of them overtakes itself: with a slow service no answer would ever count.
   */
  const refreshes = [oneAtATime(loadTrades), oneAtATime(refreshSnapshot)]

  /**
   * Asks for the account's figures after trades have moved, again and again until that succeeds: after the last trade
   * has closed, no event would ask again.
   */
  const followMoves = oneAtATime(async () => {
    hasMoved = false
    if (!(await auth.fetchDashboard())) fallBehind()
  })

  const needsPolling = computed(() => isMarketOpen.value && !(isLive.value && isCaughtUp.value))

  /** Makes up for what the channel doesn't tell: what happens while it isn't joined, and the account's figures. */
  function poll(): void {
    if (!isSeen.value) return
    // The clock may have been set back, which makes the difference negative.
    const isDue = (needsPolling.value || lacksSummary.value) && Math.abs(Date.now() - askedAt) >= POLL_PERIOD
    if (isDue) for (const refresh of refreshes) void refresh()
    // Timers are not exact: the last request may lie a little less than its period back.
    if (hasMoved && !auth.isDashboardRecent(0.9 * SNAPSHOT_PERIOD)) void followMoves()
  }
  usePolling(poll, { every: 1000 })
  // The browser may suspend a page that is out of sight, which then misses events.
  watch(isSeen, () => (isCaughtUp.value = false))

  tellDataAge(() =>
    needsPolling.value && knownAt.value ? { updatedAt: knownAt.value, lateAt: knownAt.value + LATE_AFTER } : null,
  )

  tellDataAge(() =>
    behindSince.value && auth.AccountSnapshot
      ? { updatedAt: summaryAt.value, lateAt: behindSince.value + LATE_AFTER }
      : null,
  )

  const channel = () => (isMarketOpen.value && auth.user.id ? `trades.open.${auth.user.id}` : null)

  watch([channel, isRealtimeConnected], () => (hasJoined.value = false), { flush: 'sync' })

  useChannel(
    channel,
    {
      '.trade.opened': ({ trade }: { trade?: Trade }) => receive('opened', trade),
      '.trade.updated': ({ trade }: { trade?: Trade }) => receive('updated', trade),
      '.trade.closed': ({ trade }: { trade?: Trade }) => receive('closed', trade),
    },
    {
      joined() {
        hasJoined.value = true
        isCaughtUp.value = false
        poll()
      },
    },
  )

  // An administrator who begins or ends acting as a user keeps the screen, not the trades.
  watch(
    () => auth.user.id,
    (id) => {
      cancelApplying()
      waiting = []
      hasMoved = false
      behindSince.value = 0
      failed.value = false
      loaded.value = false
      knownAt.value = 0
      if (id) void load()
    },
  )

  onScopeDispose(() => {
    gone = true
    endReload(reload)
    cancelApplying()
  })

  const isDown = computed(() => isMarketOpen.value && !isLive.value)

  return {
    isMarketOpen,
    loaded,
    /** Whether the last load of the trades has failed. */
    failed,
    busy: computed(() => running.value > 0),
    /** Whether the trades are asked for every few seconds, because there is no live connection. */
    isPolled: lasting(isDown, POLL_PERIOD),
    /** Whether the account's summary takes long or has failed to load. */
    isSummaryLate: lasting(lacksSummary, SUMMARY_PATIENCE),
    load,
    refreshes,
  }
}
