import { computed, ref, shallowRef, watch } from 'vue'
import { hasUnknownOutcome } from '@/shared/failures'
import { toNumber } from '@/shared/formatters'
import { notify } from '@/shared/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/useAction'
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

const LOST_ORDER = {
  text: UNKNOWN_OUTCOME,
  again: {
    title: 'Send another order?',
    message:
      'The last order for this bot got no answer and may have been carried out all the same. Look at its open trades first. Send this one too?',
    ok: 'Send it',
    danger: true,
  },
}

const firstOrder = (): Order => ({ quantity: 1, isLive: false, tradeType: 'buy' })

/** An order without an answer is a failure of its own kind: it may have been carried out. */
async function answered(result: Promise<TradeActionResult>): Promise<TradeActionResult> {
  const known = await result
  if (!known.success && known.unanswered) throw known.unanswered
  return known
}

/** Opening and closing trades. After one without an answer, the bot's trades are loaded before anything else is sent. */
export function useOrders(desk: Desk) {
  const store = useLiveTradingStore()
  const script = shallowRef<SuggestedScript | null>(null)
  const pricedAt = shallowRef<Date | null>(null)
  const order = ref(firstOrder())
  const isOpening = ref(false)
  const trade = shallowRef<Trade | null>(null)
  const isClosingLive = ref(false)
  const isClosing = ref(false)

  /** Its limits are those that the service has stored, whatever is being typed. */
  const budget = computed<Budget>(() => ({
    total: toNumber(store.configuration.total_budget),
    script: toNumber(store.configuration.script_budget),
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
    // The positions even where no market is shown, whose figures `refreshAll` brings.
    shows: () => (desk.markets.value.length ? desk.refreshAll() : desk.loadOpenTrades()),
  }

  let lostAt = 0
  const looking = usePolling(() => desk.loadOpenTrades({ silent: true }), {
    every: LOOK_EVERY,
    until: () => Date.now() - lostAt > LOOK_FOR,
    immediate: false,
  })

  const opening = useAction(
    (botId: number, { script }: SuggestedScript, { quantity, isLive, tradeType }: Order) =>
      answered(store.openTrade(botId, script, quantity ?? 1, isLive, tradeType)),
    {
      ...shared,
      record: () => `orders of bot ${desk.botId.value}`,
      failed: 'Failed to open trade',
      unsure: LOST_ORDER,
      unanswered: () => {
        lostAt = Date.now()
        looking.start()
      },
      then: () => (isOpening.value = false),
    },
  )
  const closing = useAction(({ id }: Trade, isLive: boolean) => answered(store.closeTrade(id, isLive)), {
    ...shared,
    record: 'trade',
    failed: 'Failed to close trade',
    then: () => (isClosing.value = false),
  })

  /** What was opened for one bot goes on for no other. */
  watch(desk.botId, () => (isOpening.value = isClosing.value = false), { flush: 'sync' })

  function openTradeDialog(chosen: SuggestedScript): void {
    script.value = chosen
    pricedAt.value = store.scriptsLoadedAt
    order.value = firstOrder()
    opening.failure.value = null
    isOpening.value = true
  }

  async function confirmOpenTrade(): Promise<void> {
    const botId = desk.botId.value
    if (!isOpening.value || !script.value || botId === null) return
    // Whether the order is still wanted is judged by what the bot holds now.
    if (opening.isUnsure() && !(await desk.loadOpenTrades())) return
    if (desk.botId.value !== botId) return
    if (breach.value) return notify('negative', breach.value.refusal, { timeout: 3000 })
    if (canOpen.value) await opening.run(botId, script.value, { ...order.value })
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
