import { shallowRef, watch } from 'vue'
import { recordsOf } from '@/shared/answers/rows'
import type { SuggestedScript } from '@/types/liveTrading'
import { useLiveTradingStore } from './liveTradingStore'

/** With an older price, as after a night, an order waits for the present one. */
const PRICE_LASTS = 60_000

/** The contract that is about to be traded, at the price that was loaded last. One no longer suggested keeps its own. */
export function useChosenScript() {
  const store = useLiveTradingStore()
  const script = shallowRef<SuggestedScript | null>(null)
  const pricedAt = shallowRef<Date | null>(null)

  function choose(chosen: SuggestedScript): void {
    script.value = chosen
    pricedAt.value = store.scriptsLoadedAt
  }

  function takePrice(): void {
    const suggested = Object.values(store.scriptsByMarket)
      .flatMap(({ ce, pe }) => [ce, pe])
      .flatMap((group) => recordsOf(group?.scripts))
    const present = suggested.find((one) => one.script === script.value?.script)
    if (present) choose(present)
  }
  watch(() => store.scriptsLoadedAt, takePrice, { flush: 'sync' })

  const isPriceKnown = () => Date.now() - (pricedAt.value?.getTime() ?? 0) < PRICE_LASTS

  return { script, pricedAt, choose, isPriceKnown }
}
