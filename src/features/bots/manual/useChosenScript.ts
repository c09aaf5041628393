import { shallowRef, watch } from 'vue'
import { recordsOf } from '@/shared/answers/rows'
import type { SuggestedScript } from '@/types/liveTrading'
import { useLiveTradingStore } from './liveTradingStore'

/** In milliseconds. After a longer time, an order waits until the suggestions have loaded anew. */
const SUGGESTIONS_LAST = 60_000
/** In milliseconds. For so long, a contract that has left the suggestions can be traded at its last price. */
const PRICE_LASTS = 15 * 60_000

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

  const ageOf = (time: Date | null) => Date.now() - (time?.getTime() ?? 0)
  const isPricePresent = () => ageOf(pricedAt.value) < SUGGESTIONS_LAST
  const isPriceKnown = () => ageOf(store.scriptsLoadedAt) < SUGGESTIONS_LAST && ageOf(pricedAt.value) < PRICE_LASTS

  return { script, pricedAt, choose, isPriceKnown, isPricePresent }
}
