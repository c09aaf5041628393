import { ref, type Ref } from 'vue'
import { tellDataAge } from '@/shared/loads/dataAge'
import { usePolling } from '@/shared/loads/usePolling'

interface MarketPollOptions {
  isMarketOpen: Readonly<Ref<boolean>>
  /** Runs in every round, and loads whether the market is open. */
  always: () => Promise<boolean>
  whileOpen: readonly ((options: { silent: boolean }) => Promise<boolean>)[]
  /** Runs once when the market has closed. */
  onClose: () => unknown
}

const PERIOD = 30_000
/** How long refreshes may fail before the frame says how old the figures are, in milliseconds. */
const PATIENCE = 3 * PERIOD

/** Keeps a market's screen fresh while somebody can see it. */
export function useMarketPoll({ isMarketOpen, always, whileOpen, onClose }: MarketPollOptions): void {
  const updatedAt = ref(Date.now())
  let wasOpen = false

  async function tick(): Promise<void> {
    const isOpen = isMarketOpen.value
    if (!isOpen && wasOpen) void onClose()
    wasOpen = isOpen
    const loads = [always()]
    if (isOpen) loads.push(...whileOpen.map((load) => load({ silent: true })))
    if ((await Promise.all(loads)).every(Boolean)) updatedAt.value = Date.now()
  }

  usePolling(tick, { every: PERIOD })
  tellDataAge(() => (isMarketOpen.value ? { updatedAt: updatedAt.value, lateAt: updatedAt.value + PATIENCE } : null))
}
