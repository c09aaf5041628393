import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref, watch, type ComputedRef } from 'vue'
import type { Question } from '@/shared/steps/confirmAction'
import { toNumber } from '@/shared/formats/formatters'
import { ServiceFailure } from '@/shared/answers/failures'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { openCheckout } from '@/shared/outside/openCheckout'
import { useAction } from '@/shared/steps/useAction'
import { usePolling } from '@/shared/loads/usePolling'
import { useInvestmentStore } from '@/stores/investmentStore'
import type { InvestmentPlan } from '@/types/investment'
import { costOf, seatsText } from '../texts'
import type { SeatCounts } from './seats'
import { useSeatPayments } from './seatPayments'

interface PlanOnScreen {
  id: number
  /** The plan as it was loaded last. */
  plan: ComputedRef<InvestmentPlan | null>
  counts: ComputedRef<SeatCounts>
  /** Loads the plan anew, and tells whether that succeeded. */
  refresh: () => Promise<boolean>
}

/**
 * In milliseconds. Most providers confirm a payment within seconds: for how long the page looks for the seats by
 * itself, and how often.
 */
const WATCH_FOR = 10 * 60_000
const WATCH_EVERY = 5000

const hasPrice = (plan: InvestmentPlan | null) => toNumber(plan?.seat_cost, -1) >= 0

/**
 * Orders seats and leads to their payment. Nothing is paid twice unasked, whatever way the buyer comes back from the
 * checkout.
 */
export function useSeatPurchase({ id, plan, counts, refresh }: PlanOnScreen) {
  const store = useInvestmentStore()
  const payments = useSeatPayments(id)
  let isLeft = false
  tryOnScopeDispose(() => (isLeft = true))

  const chosen = ref(1)
  useKeptChoice('seats', chosen)
  const isConfirming = ref(false)
  const ordered = ref(1)
  /** The plan and the own seats as the buyer knows them: from when the order was opened, or from the last question. */
  let seen = { plan: plan.value, own: 0 }
  function noteSeen(): void {
    seen = { plan: plan.value, own: counts.value.own }
  }
  /** How many seats have just come. */
  const bought = ref<number | null>(null)

  const problem = computed(() => {
    if (chosen.value > counts.value.available) return 'Not enough seats available'
    return hasPrice(plan.value) ? '' : 'The price of a seat is not known'
  })

  function confirm(): void {
    if (problem.value) return
    ordered.value = chosen.value
    noteSeen()
    isConfirming.value = true
  }

  function chooseOne(): void {
    chosen.value = 1
    confirm()
  }

  /**
   * Loads the plan once more before a purchase. Asks whoever would pay another price than they saw, or may have paid
   * already.
   */
  async function askAboutChanges(_: number, count: number): Promise<Question | ''> {
    const isLoaded = await refresh()
    // `useAction` sends nothing once the screen has gone.
    if (isLeft) return ''
    if (!isLoaded || !plan.value || !hasPrice(plan.value)) throw new Error('The plan could not be loaded')
    const before = seen
    noteSeen()
    const { own } = seen
    const cost = costOf(count, plan.value)
    const costBefore = costOf(count, before.plan ?? plan.value)
    const paid = payments.kept()
    const reasons = [
      cost !== costBefore && `The price has changed: it is ${cost} for ${seatsText(count)} now, not ${costBefore}.`,
      own !== before.own && `You own ${seatsText(own)} in this plan by now.`,
      paid && `If you have paid for ${seatsText(paid.count)} already, they show here once that is confirmed.`,
    ].filter(Boolean)
    if (!reasons.length) return ''
    const title = paid ? 'Pay once more?' : 'Buy all the same?'
    return { title, message: reasons.join(' '), ok: 'Pay all the same', danger: true, escapable: true }
  }

  /** Buys seats, and returns the address where they are paid for; null if they were granted at once. */
  async function purchase(planId: number, count: number): Promise<string | null> {
    const { is_paper, checkout_url } = await store.purchaseSeats(planId, count)
    if (is_paper) return null
    if (!checkout_url) throw new ServiceFailure('The answer tells nothing of the purchase')
    return checkout_url
  }

  /** True until the page has left for the checkout, has come back from it, and shows what was bought there. */
  const isPaying = ref(false)
  async function pay(address: string, count: number): Promise<void> {
    isPaying.value = true
    const takeBack = payments.begin(count, counts.value.own)
    if (await openCheckout(address)) {
      isConfirming.value = false
      await refresh()
    } else takeBack()
    isPaying.value = false
    payments.show()
  }

  function showBought(count: number): void {
    bought.value = count
    isConfirming.value = false
  }

  function noticeOf(checkout: string | null, count: number) {
    if (!checkout) return ['positive', `Successfully purchased ${seatsText(count)}`, { icon: 'check_circle' }] as const
    if (isLeft) return ['info', 'You left before the checkout opened, so your seats are not paid.'] as const
    return ''
  }

  /**
   * Closes the order once the plan is up to date. The plan behind it shows the seats that the order may have bought.
   */
  async function recheck(): Promise<boolean> {
    const isLoaded = await refresh()
    if (isLoaded) isConfirming.value = false
    return isLoaded
  }

  const { run: buy, busy: isBuying } = useAction(purchase, {
    ask: askAboutChanges,
    left: 'You left before your order was sent, so no seats were bought.',
    done: (checkout, _, count) => noticeOf(checkout, count),
    failed: 'Purchase failed',
    then: (checkout, _, count) => (checkout ? pay(checkout, count) : showBought(count)),
    shows: refresh,
    recheck,
    record: 'investment plan',
  })
  const busy = computed(() => isBuying.value || isPaying.value)

  watch(
    plan,
    () => {
      const arrived = plan.value ? payments.countArrived(counts.value.own) : 0
      if (arrived) bought.value = arrived
      // On the way to the checkout, nobody is asked yet whether they have paid.
      if (!isPaying.value) payments.show()
    },
    { flush: 'sync' },
  )
  const { waiting } = payments
  const isWatched = () => !busy.value && waiting.value && Date.now() - waiting.value.sentAt < WATCH_FOR
  usePolling(refresh, { every: () => (isWatched() ? WATCH_EVERY : 0) })

  return {
    chosen,
    ordered,
    isConfirming,
    bought,
    problem,
    confirm,
    chooseOne,
    buy: () => buy(id, ordered.value),
    busy,
    waiting,
    forgetPayment: payments.end,
  }
}
