import { computed, ref, shallowRef } from 'vue'
import { hasUnknownOutcome } from '@/shared/failures'
import { toNumber } from '@/shared/formatters'
import { notify } from '@/shared/notify'
import { useAction } from '@/shared/useAction'
import { usePolling } from '@/shared/usePolling'
import type { SuggestedScript } from '@/types/liveTrading'
import type { Trade } from '@/types/trade'
import { breachOf, estimateOf, type Budget } from './budget'
import { useLiveTradingStore, type TradeActionResult, type TradeType } from './liveTradingStore'
import type { Desk } from './useDesk'

/** What the user has chosen beside the contract. */
interface Order {
  quantity: number | null
  isLive: boolean
  tradeType: TradeType
}

/** An order without an answer may come through late: so often, and so long, the trades are looked at for it. */
const LOOK_EVERY = 5000
const LOOK_FOR = 120_000

const firstOrder = (): Order => ({ quantity: 1, isLive: false, tradeType: 'buy' })

/** An order without an answer is a failure of its own kind: it may have been carried out. */
async function answered(result: Promise<TradeActionResult>): Promise<TradeActionResult> {
  const known = await result
  if (!known.success && known.unanswered) throw known.unanswered
  return known
}

/** Opening and closing trades. After one without an answer, the bot's trades are loaded before the next can be sent. */
export function useOrders(desk: Desk) {
  const store = useLiveTradingStore()
  const script = shallowRef<SuggestedScript | null>(null)
  const pricedAt = shallowRef<Date | null>(null)
  const order = ref(firstOrder())
  const isOpening = ref(false)
  const trade = shallowRef<Trade | null>(null)
  const isClosingLive = ref(false)
  const isClosing = ref(false)
  const isChecking = ref(false)

  const budget = computed<Budget>(() => ({
    total: toNumber(desk.form.value.total_budget),
    script: toNumber(desk.form.value.script_budget),
    invested: (desk.openTrades.value ?? []).reduce((sum, { totalInvest }) => sum + toNumber(totalInvest), 0),
  }))
  const estimate = computed(() => estimateOf(script.value?.cost, order.value.quantity, budget.value))
  const breach = computed(() => breachOf(estimate.value, budget.value))
  /** Without the bot's limits and trades, what remains is unknown. */
  const isBudgetKnown = computed(() => desk.isConfigured.value && desk.areTradesKnown.value)
  const canOpen = computed(() => isBudgetKnown.value && !breach.value && order.value.quantity !== null)

  const shared = {
    done: ({ message }: TradeActionResult) => message,
    inPlace: hasUnknownOutcome,
    recheck: desk.loadOpenTrades,
  }
  /** The positions even where no market is shown, whose figures `refreshAll` brings. */
  const refresh = () => (desk.markets.value.length ? desk.refreshAll() : desk.loadOpenTrades())

  const opening = useAction(
    (botId: number, { script }: SuggestedScript, { quantity, isLive, tradeType }: Order) =>
      answered(store.openTrade(botId, script, quantity ?? 1, isLive, tradeType)),
    {
      ...shared,
      // No order leaves while the trades are unknown, whatever has become of this load.
      recheck: async () => void (await desk.loadOpenTrades()),
      failed: 'Failed to open trade',
      then: () => {
        isOpening.value = false
        void refresh()
      },
    },
  )
  const closing = useAction(({ id }: Trade, isLive: boolean) => answered(store.closeTrade(id, isLive)), {
    ...shared,
    failed: 'Failed to close trade',
    then: () => {
      isClosing.value = false
      void refresh()
    },
  })

  function openTradeDialog(chosen: SuggestedScript): void {
    script.value = chosen
    pricedAt.value = store.scriptsLoadedAt
    order.value = firstOrder()
    opening.failure.value = null
    isOpening.value = true
  }

  const heldIds = () => desk.openTrades.value?.map(({ id }) => id) ?? []
  /** The last order that got no answer, and what the bot held before it. */
  let missed: { botId: number; at: number; held: number[] } | null = null
  const isMissed = () => missed !== null && missed.botId === desk.botId.value
  const looking = usePolling(() => isMissed() && desk.loadOpenTrades({ silent: true }), {
    every: LOOK_EVERY,
    until: () => !isMissed() || Date.now() - (missed?.at ?? 0) > LOOK_FOR,
    immediate: false,
  })

  /** Stops the order that follows an unanswered one when the bot has got a trade since. */
  async function isStillWanted(): Promise<boolean> {
    if (!missed || !isMissed()) return true
    isChecking.value = true
    const isKnown = await desk.loadOpenTrades()
    isChecking.value = false
    if (!isKnown) return false
    const { held } = missed
    if (heldIds().every((id) => held.includes(id))) return true
    missed = null
    notify('warning', 'The bot holds a new trade since the last order. Check whether this one is still to be sent.')
    return false
  }

  async function confirmOpenTrade(): Promise<void> {
    const botId = desk.botId.value
    if (!script.value || botId === null || isChecking.value) return
    if (!(await isStillWanted()) || desk.botId.value !== botId) return
    if (breach.value) return notify('negative', breach.value.refusal, { timeout: 3000 })
    if (!canOpen.value) return
    const held = heldIds()
    const isDone = await opening.run(botId, script.value, { ...order.value })
    if (isDone || !hasUnknownOutcome(opening.failure.value?.error)) return
    missed = { botId, at: Date.now(), held }
    looking.start()
  }

  /** A live trade is closed where it was opened, unless the user chooses otherwise. */
  function openCloseDialog(chosen: Trade): void {
    trade.value = chosen
    isClosingLive.value = chosen.isLive === true
    closing.failure.value = null
    isClosing.value = true
  }

  async function confirmCloseTrade(): Promise<void> {
    if (trade.value && desk.botId.value !== null) await closing.run(trade.value, isClosingLive.value)
  }

  return {
    script,
    pricedAt,
    order,
    isOpening,
    budget,
    estimate,
    breach,
    isBudgetKnown,
    canOpen,
    opening,
    isOrdering: computed(() => isChecking.value || opening.busy.value),
    openTradeDialog,
    confirmOpenTrade,
    trade,
    isClosingLive,
    isClosing,
    closing,
    openCloseDialog,
    confirmCloseTrade,
  }
}

export type Orders = ReturnType<typeof useOrders>
