import { useThrottleFn } from '@vueuse/core'
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { isRealtimeConnected } from '@/app/realtime'
import { useChannel } from '@/app/useChannel'
import { newestOnly } from '@/shared/sessionGuard'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { useFakeTime } from '@/stores/useFakeTime'
import type { Trade } from '@/types/trade'
import { mergeTradeEvents, type TradeEvent } from './liveMerge'

const MOST_TRADES = 1000
/** At the latest after this time are events applied; frames stand still while the page is hidden. */
const LONGEST_WAIT = 1000
/** The channel tells of trades alone. The account's figures are asked for as often while trades move. */
const SNAPSHOT_PERIOD = 5000

/** The user's open trades in the shared list, kept current by loads and by the events of the trades' own channel. */
export function useLiveTrades() {
  const auth = useAuthStore()
  const store = useTradeListStore()
  const { currentTime } = useFakeTime()

  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  /** Until then the shared list holds what another screen has put there. */
  const loaded = ref(false)
  const running = ref(0)
  const hasJoined = ref(false)
  const updatedAt = shallowRef<Date | null>(null)
  const startLoad = newestOnly()
  let gone = false

  let waiting: TradeEvent[] = []
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  /** For each load under way, what has happened since it began: its answer may not know of it. */
  const sinceLoad = new Set<TradeEvent[]>()

  function cancelApplying(): void {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    frame = 0
  }

  function apply(): void {
    cancelApplying()
    const events = waiting
    waiting = []
    store.items = mergeTradeEvents(store.items, events)
    void followSnapshot()
  }

  function receive(kind: TradeEvent['kind'], trade?: Trade | null): void {
    if (!trade) return
    const event = { kind, trade }
    for (const events of sinceLoad) events.push(event)
    if (!loaded.value) return
    waiting.push(event)
    if (frame) return
    frame = requestAnimationFrame(apply)
    timer = setTimeout(apply, LONGEST_WAIT)
  }

  async function loadTrades(): Promise<void> {
    const isNewest = startLoad()
    const events: TradeEvent[] = []
    sinceLoad.add(events)
    // Only the first load empties the list when it fails: later on the last good figures stay.
    await store.fetchOpenTrades(1, MOST_TRADES, loaded.value)
    sinceLoad.delete(events)
    if (gone || !isNewest()) return
    if (events.length) store.items = mergeTradeEvents(store.items, events)
    loaded.value = true
  }

  const needsSnapshot = () => !auth.AccountSnapshot || isMarketOpen.value

  const followSnapshot = useThrottleFn(
    () => (gone || !isMarketOpen.value ? undefined : auth.fetchDashboard()),
    SNAPSHOT_PERIOD,
    true,
    false,
  )

  /** Loads the trades and the account's figures. It never fails: the stores log what went wrong. */
  async function load(): Promise<void> {
    if (gone) return
    running.value += 1
    await Promise.all([loadTrades(), needsSnapshot() && auth.fetchDashboard()])
    running.value -= 1
  }

  const channel = () => (isMarketOpen.value && auth.user.id ? `trades.open.${auth.user.id}` : null)

  useChannel(channel, {
    '.trade.opened': ({ trade }: { trade?: Trade }) => receive('opened', trade),
    '.trade.updated': ({ trade }: { trade?: Trade }) => receive('updated', trade),
    '.trade.closed': ({ trade }: { trade?: Trade }) => receive('closed', trade),
    // Comes at each joining, also after a broken line: what happened before it was told to nobody.
    '.pusher:subscription_succeeded': () => {
      hasJoined.value = true
      void load()
    },
  })

  watch(channel, () => (hasJoined.value = false))

  // An administrator who begins or ends acting as a user keeps the screen, not the trades.
  watch(
    () => auth.user.id,
    (id) => {
      cancelApplying()
      waiting = []
      loaded.value = false
      if (id) void load()
    },
  )

  watch(
    () => store.items,
    () => (updatedAt.value = currentTime.value),
  )

  onScopeDispose(() => {
    gone = true
    cancelApplying()
  })

  return {
    isMarketOpen,
    loaded,
    busy: computed(() => running.value > 0),
    /** The line is down: figures are as old as `updatedAt`. */
    interrupted: computed(() => isMarketOpen.value && hasJoined.value && !isRealtimeConnected()),
    updatedAt,
    load,
  }
}
