import { computed, ref, type Ref } from 'vue'
import { recordsOf } from '@/shared/answers/rows'
import { percentOf, toNumber } from '@/shared/formats/formatters'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { MarketOpenCount } from '@/types/market'
import type { PnlBucket } from '@/types/snapshot'
import {
  currentBucket,
  groupsOf,
  inPlacesOf,
  isOfMarket,
  marketNamesOf,
  openCountsOf,
  openPositions,
  SORTS,
  totalsOf,
  type Position,
  type SortKey,
} from './positions'
import { isSameMarket } from './tradeMarkets'

interface Listed {
  /** The sorting, the market and the `turn` that the positions were last put in order for. */
  order: string
  positions: Position[]
}

/** Returns the former list where the new one holds the same texts, so that nothing that shows it is drawn again. */
function keptIfSame(before: string[] | undefined, now: string[]): string[] {
  const isSame = before?.length === now.length && before.every((text, place) => text === now[place])
  return isSame ? before : now
}

/** All that the screen shows of the open trades, worked out from the shared stores. */
export function usePortfolio(loaded: Ref<boolean>) {
  const auth = useAuthStore()
  const store = useTradeListStore()

  const positions = computed(() => (loaded.value ? openPositions(store.items) : []))
  const totals = computed(() => totalsOf(positions.value))

  const sort = ref<SortKey>('pnl')
  const market = ref<string | null>(null)
  useKeptChoice('order of open trades', sort)
  useKeptChoice('market of open trades', market)
  /** Goes up whenever the positions are to be put in order again. */
  const turn = ref(0)

  /**
   * Prices move all the time, rows must not: somebody may be about to press one. The order is found anew when another
   * one is chosen, and when the list says that nobody is at it.
   */
  const listed = computed<Listed>((before) => {
    const order = `${sort.value} ${market.value} ${turn.value}`
    const name = market.value
    const present = name ? positions.value.filter((position) => isOfMarket(position, name)) : positions.value
    if (before?.order === order && before.positions.length) {
      return { order, positions: inPlacesOf(before.positions, present) }
    }
    return { order, positions: [...present].sort(SORTS[sort.value].order) }
  })

  const snapshot = computed(() => auth.AccountSnapshot)
  const unbookedOverall = computed(() => snapshot.value?.dashboardStrip?.overall?.unbooked)
  /** The figures of the open trades; undefined until the account's summary or the trades have loaded. */
  const unbooked = computed<Partial<PnlBucket> | undefined>(() => {
    const told = unbookedOverall.value ?? snapshot.value?.unbooked
    if (told) return currentBucket(told, totals.value)
    return loaded.value ? currentBucket({ totalTrades: totals.value.count }, totals.value) : undefined
  })

  const headline = computed(() => {
    const isTold = Number.isFinite(toNumber(unbookedOverall.value?.totalTrades, NaN))
    if (!isTold && !loaded.value) return undefined
    const figures =
      isTold && unbooked.value
        ? {
            count: toNumber(unbooked.value.totalTrades),
            profitable: toNumber(unbooked.value.positiveTradeCount),
            losing: toNumber(unbooked.value.negativeTradeCount),
            pnl: toNumber(unbooked.value.totalPnL),
          }
        : totals.value
    return { ...figures, winRatio: percentOf(figures.profitable, figures.count) }
  })

  const ownCounts = computed(() => openCountsOf(positions.value))
  const toldCounts = computed(() => recordsOf(snapshot.value?.openTradesByMarket))

  /**
   * The markets with open positions. A new list comes only with other markets: the charts below it must not be drawn
   * anew with every price.
   */
  const heldMarkets = computed<string[]>((before) =>
    keptIfSame(
      before,
      ownCounts.value.map(({ label }) => label),
    ),
  )
  const isHeld = (label: string) => heldMarkets.value.some((held) => isSameMarket(held, label))
  const quotes = computed(() =>
    recordsOf(snapshot.value?.market)
      .filter((quote) => isHeld(String(quote.label)))
      .map((quote) => ({ quote, tradeStats: statsOf(quote.label) })),
  )

  function statsOf(label: string) {
    const isOfLabel = (count: MarketOpenCount) => isSameMarket(count.label, label)
    const found = toldCounts.value.find(isOfLabel) ?? ownCounts.value.find(isOfLabel)
    return found && { openCount: found.count, positiveCount: found.positiveCount, negativeCount: found.negativeCount }
  }

  return {
    positions,
    sort,
    market,
    marketNames: computed<string[]>((before) => keptIfSame(before, marketNamesOf(positions.value))),
    groups: computed(() => groupsOf(listed.value.positions)),
    /** Puts the positions in their order again. */
    settle: () => (turn.value += 1),
    headline,
    net: computed(() => snapshot.value && (snapshot.value.dashboardStrip?.today?.net ?? snapshot.value.net ?? {})),
    unbooked,
    marketCounts: computed(() => {
      if (toldCounts.value.length) return toldCounts.value
      return snapshot.value || loaded.value ? ownCounts.value : undefined
    }),
    quotes,
  }
}
