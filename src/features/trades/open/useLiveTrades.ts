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
/** Events of so many milliseconds are shown together: each change is painted, and scrolling needs that time. */
const GATHERED = 100
/** The channel tells of trades alone. The account's figures are asked for as often while trades move. */
const SNAPSHOT_PERIOD = 5000
/** Who asks for them at set times leaves out a time that follows another request so closely. */
const JUST_ASKED = SNAPSHOT_PERIOD / 2
/** What the channel doesn't tell is asked for as often. */
const POLL_PERIOD = 5000
/** So long the account's summary may take before the screen says that it is missing. */
const SUMMARY_PATIENCE = 2000
/** After so long without figures the screen says how old they are. */
const LATE_AFTER = 15_000

/** Whether something has been so for a while: short interruptions are not worth a word. */
function lasting(isSo: Ref<boolean>, milliseconds: number): Ref<boolean> {
  const isLasting = ref(false)
  const { start, stop } = useTimeoutFn(() => (isLasting.value = true), milliseconds, { immediate: false })
  watch(
    isSo,
    (isSo) => {
      isLasting.value = false
      if (isSo) start()
      else stop()
    },
    { immediate: true, flush: 'sync' },
  )
  return isLasting
}

/** The user's open trades in the shared list, kept current by loads and by the events of the trades' own channel. */
export function useLiveTrades() {
  const auth = useAuthStore()
  const store = useTradeListStore()

  /** Until it is there nobody knows whether the market is open. */
  const lacksSummary = computed(() => !auth.AccountSnapshot)
  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  /** Until then the shared list holds what another screen has put there. */
  const loaded = ref(false)
  const failed = ref(false)
  const running = ref(0)
  const startLoad = newestOnly()
  let gone = false

  const hasJoined = ref(false)
  const isLive = computed(() => hasJoined.value && isRealtimeConnected())
  /** Whether a load has begun since the channel was joined, and succeeded: events tell all the rest. */
  const isCaughtUp = ref(false)
  /** When the figures shown were last known to be right. */
  const knownAt = ref(0)
  let askedAt = 0
  /** Trades have moved, or a load has failed: the account's figures may not know of it. */
  let hasMoved = false
  /** Since when they have not kept up; 0 while they do. */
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
  /** For each load under way, what has happened since it began: its answer may not know of it. */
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

  /** Who opens the screen with a snapshot held and the market closed has nothing new to ask for. */
  const refreshSnapshot = () =>
    loadSummary(async () => {
      const isOver = auth.AccountSnapshot && !isMarketOpen.value && !loaded.value
      return isOver ? true : auth.followDashboard(JUST_ASKED)
    })

  /** What refreshes by itself never overtakes itself: with a slow service no answer would count. */
  const refreshes = [oneAtATime(loadTrades), oneAtATime(refreshSnapshot)]

  /** The last trade's end is followed by no other event: what fails is asked for again. */
  const followMoves = oneAtATime(async () => {
    hasMoved = false
    if (!(await auth.fetchDashboard())) fallBehind()
  })

  const needsPolling = computed(() => isMarketOpen.value && !(isLive.value && isCaughtUp.value))

  /** Makes up for what the channel doesn't tell: what happens while it isn't joined, and the account's figures. */
  function poll(): void {
    if (!isSeen.value) return
    // The clock may have been set back.
    const isDue = (needsPolling.value || lacksSummary.value) && Math.abs(Date.now() - askedAt) >= POLL_PERIOD
    if (isDue) for (const refresh of refreshes) void refresh()
    // The last request may lie a little less than the period back.
    if (hasMoved && !auth.isDashboardRecent(0.9 * SNAPSHOT_PERIOD)) void followMoves()
  }
  usePolling(poll, { every: 1000 })
  // A page out of sight may stand still, and hears nothing then.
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
    /** The last load of the trades has failed. */
    failed,
    busy: computed(() => running.value > 0),
    /** There is no live line: the trades are asked for every few seconds instead. */
    isPolled: lasting(isDown, POLL_PERIOD),
    /** The account's summary takes long, or has failed to load. */
    isSummaryLate: lasting(lacksSummary, SUMMARY_PATIENCE),
    load,
    refreshes,
  }
}
