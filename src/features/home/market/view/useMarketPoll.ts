import { useDocumentVisibility } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'
import { tellDataAge } from '@/shared/dataAge'
import { usePolling } from '@/shared/usePolling'

interface MarketPollOptions {
  isMarketOpen: Readonly<Ref<boolean>>
  /** Tells whether the market is open too. */
  always: () => Promise<boolean>
  whileOpen: readonly ((options: { silent: boolean }) => Promise<boolean>)[]
  /** Once, when the market has closed. */
  onClose: () => unknown
}

const PERIOD = 30_000
/** So long may refreshes fail before the frame says how old the figures are. */
const PATIENCE = 3 * PERIOD

/** Keeps a market's screen fresh while somebody can see it. Who comes back to it sees the present state at once. */
export function useMarketPoll({ isMarketOpen, always, whileOpen, onClose }: MarketPollOptions): void {
  const isVisible = computed(() => visibility.value === 'visible')
  const visibility = useDocumentVisibility()
  const updatedAt = ref(Date.now())
  const seenSince = ref(Date.now())
  let wasOpen = false

  async function tick(): Promise<void> {
    const isOpen = isMarketOpen.value
    if (!isOpen && wasOpen) void onClose()
    wasOpen = isOpen
    const loads = [always(), ...(isOpen ? whileOpen.map((load) => load({ silent: true })) : [])]
    if ((await Promise.all(loads)).every(Boolean)) updatedAt.value = Date.now()
  }

  const { start, stop } = usePolling(tick, { every: PERIOD, immediate: isVisible.value })
  watch(isVisible, (visible) => {
    stop()
    if (!visible) return
    seenSince.value = Date.now()
    void tick()
    start()
  })

  tellDataAge(() => {
    if (!isVisible.value || !isMarketOpen.value) return null
    return { updatedAt: updatedAt.value, lateAt: Math.max(updatedAt.value, seenSince.value) + PATIENCE }
  })
}
