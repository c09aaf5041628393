import { computed, ref, shallowRef, watch } from 'vue'
import { hasUnknownOutcome, messageOf } from '@/shared/answers/failures'
import { toNumber } from '@/shared/formats/formatters'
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

/** What the user has chosen beside the contract. */
interface Order {
  quantity: number | null
  isLive: boolean
  tradeType: TradeType
}

/** Nothing on the screen moves by itself, but who is about to trade sees what the contract or trade is worth by now. */
const REFRESH_EVERY = 5000

/** An order without an answer may come through late: so often, and so long, the trades are looked at for it. */
const LOOK_EVERY = 5000
const LOOK_FOR = 120_000

const LAST_ORDER =
  'The last order for this bot got no answer and may have been carried out all the same. Look at its open trades first. Send this one too?'
const LOST_ORDER = {
  text: UNKNOWN_OUTCOME,
  /** One question for both, where the price has changed too. */
  again: (price?: string | Question) => ({
    title: 'Send another order?',
    message: typeof price === 'object' ? `${price.message} ${LAST_ORDER}` : LAST_ORDER,
    ok: 'Send it',
    danger: true,
  }),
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
  const { script, pricedAt, choose, isPriceKnown } = useChosenScript()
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
  const canOpen = computed(
    () => isBudgetKnown.value && desk.areBudgetsEntered.value && !breach.value && order.value.quantity !== null,
  )

  const shared = {
    done: ({ message }: TradeActionResult) => message,
    inPlace: hasUnknownOutcome,
    // The positions even where no market is shown, whose figures `refreshAll` brings.
    shows: () => (desk.markets.value.length ? desk.refreshAll() : desk.loadOpenTrades()),
  }

  /** What a press waits for must not be overtaken: it would count for nothing. */
  const isAwaited = () => opening.busy.value || closing.busy.value || desk.tradesLoading.value

  let lostAt = 0
  const looking = usePolling(() => desk.loadOpenTrades({ silent: true }), {
    every: () => (isAwaited() ? 0 : LOOK_EVERY),
    until: () => Date.now() - lostAt > LOOK_FOR,
    immediate: false,
  })

  const refresh = () =>
    Promise.all([desk.loadOpenTrades({ silent: true }), isOpening.value && desk.loadScripts({ silent: true })])
  // One that is no longer held keeps its last figures.
  watch(desk.openTrades, (held) => (trade.value = held?.find(({ id }) => id === trade.value?.id) ?? trade.value), {
    flush: 'sync',
  })

  /** An order goes out at a price that its person has seen. */
  async function askForPrice(_: number, { name, cost }: SuggestedScript): Promise<Question | string> {
    const areTradesShown = isPriceKnown() || (await refresh())[0]
    if (!isPriceKnown() || !areTradesShown) {
      throw new Error(`The present price of ${name} is not known, so no order was sent. Choose a script anew.`)
    }
    if (breach.value) throw new Error(breach.value.refusal)
    const price = script.value?.cost
    if (toNumber(price) === toNumber(cost)) return ''
    return {
      title: 'Trade at the new price?',
      message: `${name} costs ${amount(price)} by now, not ${amount(cost)} any more.`,
      ok: 'Send it',
    }
  }

  const opening = useAction(
    async (botId: number, { script, name }: SuggestedScript, { quantity, isLive, tradeType }: Order) => {
      // A question may have stood open for long.
      if (!isPriceKnown()) throw new Error(`The price of ${name} is old by now, so no order was sent. Confirm it anew.`)
      return answered(store.openTrade(botId, script, quantity ?? 1, isLive, tradeType))
    },
    {
      ...shared,
      record: () => `orders of bot ${desk.botId.value}`,
      ask: askForPrice,
      failed: (error) => messageOf(error, 'Failed to open trade'),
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

  usePolling(refresh, { every: () => ((isOpening.value || isClosing.value) && !isAwaited() ? REFRESH_EVERY : 0) })

  /** What was opened for one bot goes on for no other. */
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
    // Whether the order is still wanted is judged by what the bot holds now.
    if (opening.isUnsure() && !(await desk.loadOpenTrades())) return
    if (desk.botId.value !== botId) return
    if (breach.value) return notify('negative', breach.value.refusal, { timeout: 3000 })
    if (canOpen.value) await opening.run(botId, seen, { ...order.value })
  }

  /** A live trade is closed where it was opened, unless the user chooses otherwise. */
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
