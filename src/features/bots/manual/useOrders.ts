import { computed, ref, shallowRef, watch } from 'vue'
import { hasUnknownOutcome, messageOf } from '@/shared/answers/failures'
import { toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS } from '@/shared/formats/times'
import { usePolling } from '@/shared/loads/usePolling'
import type { Question } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
import type { SuggestedScript } from '@/types/liveTrading'
import type { Trade } from '@/types/trade'
import { amount, breachOf, estimateOf, type Budget } from './budget'
import { useLiveTradingStore, type TradeActionResult, type TradeType } from './liveTradingStore'
import { useChosenScript } from './useChosenScript'
import type { Desk } from './useDesk'

/** The user's choices for an order, beside the contract. */
interface Order {
  quantity: number | null
  isLive: boolean
  tradeType: TradeType
}

/**
 * In milliseconds. Figures on this screen don't refresh by themselves, except while a dialog to open or close a trade
 * is open.
 */
const REFRESH_EVERY = 5000

/**
 * In milliseconds. An order without an answer may still be carried out: how often the trades are loaded to see it, and
 * for how long.
 */
const LOOK_EVERY = 5000
const LOOK_FOR = 120_000

export const LOST_ORDER =
  'The last order for this bot got no answer and may have been carried out all the same. Look at its open trades first.'
const ANOTHER_ORDER = `${LOST_ORDER} Send this one too?`
const UNSURE = {
  text: UNKNOWN_OUTCOME,
  /** Makes one question of two, where the price has changed as well. */
  again: (price?: string | Question) => ({
    title: 'Send another order?',
    message: typeof price === 'object' ? `${price.message} ${ANOTHER_ORDER}` : ANOTHER_ORDER,
    ok: 'Send it',
    danger: true,
  }),
}

const firstOrder = (): Order => ({ quantity: 1, isLive: false, tradeType: 'buy' })

/** Throws for an order without an answer, so that `useAction` takes its outcome for unknown. */
async function answered(result: Promise<TradeActionResult>): Promise<TradeActionResult> {
  const known = await result
  if (!known.success && known.unanswered) throw known.unanswered
  return known
}

/**
 * Opens and closes trades by hand. After an order without an answer, the bot's trades are loaded before another is
 * sent.
 */
export function useOrders(desk: Desk) {
  const store = useLiveTradingStore()
  const { script, pricedAt, choose, isPriceKnown, isPricePresent } = useChosenScript()
  const order = ref(firstOrder())
  const isOpening = ref(false)
  const trade = shallowRef<Trade | null>(null)
  const isClosingLive = ref(false)
  const isClosing = ref(false)

  /** The limits are those that the service has stored, whatever is being typed. */
  const budget = computed<Budget>(() => ({
    total: toNumber(store.configuration.total_budget),
    script: toNumber(store.configuration.script_budget),
    invested: (desk.openTrades.value ?? []).reduce((sum, { totalInvest }) => sum + toNumber(totalInvest), 0),
  }))
  const estimate = computed(() => estimateOf(script.value?.cost, order.value.quantity, budget.value))
  const breach = computed(() => breachOf(estimate.value, budget.value))
  /** Without the bot's limits and trades, what remains is unknown. */
  const isBudgetKnown = computed(() => desk.isConfigured.value && desk.areTradesKnown.value)
  const canOpen = computed(
    () => isBudgetKnown.value && desk.areBudgetsEntered.value && !breach.value && order.value.quantity !== null,
  )

  const shared = {
    done: ({ message }: TradeActionResult) => message,
    inPlace: hasUnknownOutcome,
    // `refreshAll` loads nothing while no market is enabled, but the trades have to be loaded even then.
    shows: () => (desk.markets.value.length ? desk.refreshAll() : desk.loadOpenTrades()),
  }

  /**
   * Whether a step or a load of the trades is under way. Another load now would outdate the one that a step waits for, and
   * the step would be dropped.
   */
  const isAwaited = () => opening.busy.value || closing.busy.value || desk.tradesLoading.value

  /** The last order without an answer, while the page is open. */
  const lostOrder = shallowRef({ botId: 0, name: '', at: 0 })
  const looking = usePolling(() => desk.loadOpenTrades({ silent: true }), {
    every: () => (isAwaited() ? 0 : LOOK_EVERY),
    until: () => Date.now() - lostOrder.value.at > LOOK_FOR,
    immediate: false,
  })

  const refresh = () =>
    Promise.all([desk.loadOpenTrades({ silent: true }), isOpening.value && desk.loadScripts({ silent: true })])
  // A trade that the bot no longer holds keeps its last figures.
  watch(
    desk.openTrades,
    (held) => {
      const present = held?.find(({ id }) => id === trade.value?.id)
      if (present) trade.value = present
    },
    { flush: 'sync' },
  )

  /**
   * Asks whether to trade at a price that has changed since the person saw it, or whose present value nobody can tell.
   * Without a price of the last minutes, no order is sent.
   */
  async function askForPrice(_: number, { name, cost }: SuggestedScript): Promise<Question | string> {
    const areTradesShown = isPriceKnown() || (await refresh())[0]
    if (!isPriceKnown() || !areTradesShown) {
      throw new Error(`The present price of ${name} is not known, so no order was sent. Choose a script anew.`)
    }
    if (breach.value) throw new Error(breach.value.refusal)
    const price = script.value?.cost
    if (toNumber(price) === toNumber(cost)) {
      if (isPricePresent()) return ''
      const message = `${name} is no longer suggested. It cost ${amount(price)} at ${formatTime(pricedAt.value, TIME_FORMS.clock)}.`
      return { title: 'Trade at the last known price?', message, ok: 'Send it' }
    }
    return {
      title: 'Trade at the new price?',
      message: `${name} costs ${amount(price)} by now, not ${amount(cost)} any more.`,
      ok: 'Send it',
    }
  }

  const opening = useAction(
    async (botId: number, { script, name }: SuggestedScript, { quantity, isLive, tradeType }: Order) => {
      // The question before the order may have stood open for long.
      if (!isPriceKnown()) throw new Error(`The price of ${name} is old by now, so no order was sent. Confirm it anew.`)
      return answered(store.openTrade(botId, script, quantity ?? 1, isLive, tradeType))
    },
    {
      ...shared,
      record: () => `orders of bot ${desk.botId.value}`,
      ask: askForPrice,
      failed: (error) => messageOf(error, 'Failed to open trade'),
      unsure: UNSURE,
      unanswered: (_, botId, { name }) => {
        lostOrder.value = { botId, name, at: Date.now() }
        looking.start()
      },
      then: () => (isOpening.value = false),
    },
  )
  const closing = useAction(({ id }: Trade, isLive: boolean) => answered(store.closeTrade(id, isLive)), {
    ...shared,
    record: 'trade',
    recheck: shared.shows,
    failed: 'Failed to close trade',
    then: () => (isClosing.value = false),
  })

  usePolling(refresh, { every: () => ((isOpening.value || isClosing.value) && !isAwaited() ? REFRESH_EVERY : 0) })

  /** A dialog that was opened for one bot closes when another is chosen. */
  watch(
    desk.botId,
    () => {
      isClosing.value = false
      isOpening.value = false
    },
    { flush: 'sync' },
  )

  function openTradeDialog(chosen: SuggestedScript): void {
    choose(chosen)
    order.value = firstOrder()
    opening.failure.value = null
    isOpening.value = true
    void refresh()
  }

  async function confirmOpenTrade(): Promise<void> {
    const botId = desk.botId.value
    const seen = script.value
    if (!isOpening.value || !seen || botId === null) return
    // The person decides about another order by what the bot holds now.
    if (opening.isUnsure() && !(await desk.loadOpenTrades())) return
    // Until then, the dialog can be left.
    if (!isOpening.value || desk.botId.value !== botId) return
    if (breach.value) return notify('negative', breach.value.refusal, { timeout: 3000 })
    if (canOpen.value) await opening.run(botId, seen, { ...order.value })
  }

  /** A live trade is closed with a live order, unless the user chooses otherwise. */
  function openCloseDialog(chosen: Trade): void {
    trade.value = chosen
    isClosingLive.value = chosen.isLive === true
    closing.failure.value = null
    isClosing.value = true
    void refresh()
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
    lostOrder,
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
