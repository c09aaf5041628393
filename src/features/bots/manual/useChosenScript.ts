import { shallowRef, watch } from 'vue'
import { recordsOf } from '@/shared/answers/rows'
import type { SuggestedScript } from '@/types/liveTrading'
import { useLiveTradingStore } from './liveTradingStore'

/** In milliseconds. At an older price, as after a night, an order waits until the present one has loaded. */
const PRICE_LASTS = 60_000

/**
 * The contract that is about to be traded, at its newest price. A contract that is no longer suggested keeps the last
 * one.
 */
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
