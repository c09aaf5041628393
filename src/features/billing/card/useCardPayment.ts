import { tryOnScopeDispose, until } from '@vueuse/core'
import { computed, reactive, ref } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { apiErrorMessage, hasUnknownOutcome, logFailure, messageOf } from '@/shared/answers/failures'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { leaveFor } from '@/shared/outside/leaveFor'
import { isWebAddress, siteOrigin } from '@/shared/outside/links'
import { askBeforeLeaving } from '@/shared/page/departure'
import { tellStepUndone } from '@/shared/steps/endedSession'
import { notify, passingNotice, STAYS } from '@/shared/steps/notify'
import { withReason } from '@/shared/steps/unanswered'
import type { CardPaymentAnswer, CardPaymentIntent } from '@/types/billing'
import { mayPay } from '../payments/mayPay'
import type { Order, PaymentDesk } from '../payments/payment'
import {
  endPayment,
  expectPlan,
  isKept,
  keepPayment,
  keptPayments,
  paymentsUnderWay,
  showPayments,
  type PaymentUnderWay,
} from '../payments/underWay'
import { emptyCard, missingIn } from './card'
import { tokenise, type CardToken } from './tokeniser'

/** In milliseconds. Banks take their time. */
const TIMEOUT = 90_000

const FAILED = 'Payment failed. Please try again.'
const UNKNOWN =
  'The service did not answer, so your payment may have gone through. Please don’t pay again: your plan and your receipts show it once it has.'
const UNFINISHED = 'Your bank still had to confirm the payment. Nothing was charged.'
const BACK = 'Have you confirmed the payment at your bank? Then your plan changes here within a few minutes.'

interface CardPaymentScreen {
  intent: CardPaymentIntent
  /** The plan, the term and the price, as the dialog shows them. */
  name: string
  order: Order
  desk: PaymentDesk
  close: () => void
}

/** The address to which the bank sends the payer back. */
const returnUrl = () => `${siteOrigin()}${window.location.pathname}?checkout=success&provider=tagadapay`

/**
 * Asks before the page is closed or loaded anew during a request: a charge's outcome could not be shown then. Once the
 * session has ended, it isn't shown anyway, and the page may have to go to somebody else.
 */
async function whilePageStays<T>(request: Promise<T>): Promise<T> {
  const sameSession = sessionGuard()
  // Another request may be under way, too: each has a listener of its own, and takes away only that.
  const ask = (event: BeforeUnloadEvent) => {
    if (sameSession()) askBeforeLeaving(event)
  }
  window.addEventListener('beforeunload', ask)
  try {
    return await request
  } finally {
    window.removeEventListener('beforeunload', ask)
  }
}

async function charge(intent: CardPaymentIntent, { token, authentication }: CardToken): Promise<CardPaymentAnswer> {
  const { plan_id, plan_term_id, invoice_id, variant_id } = intent
  const answer = await remoteCall(
    'users',
    'processTagadapayPlanPayment',
    {
      plan_id,
      plan_term_id: plan_term_id ?? undefined,
      invoice_id: invoice_id ?? undefined,
      variant_id: variant_id ?? undefined,
      tagada_token: token,
      sca_required: authentication?.scaRequired === true,
      sca_context: authentication ?? undefined,
      return_url: returnUrl(),
    },
    { timeout: TIMEOUT },
  )
  return answerData(answer) ?? {}
}

export function useCardPayment({ intent, name, order, desk, close }: CardPaymentScreen) {
  const card = reactive(emptyCard())
  const missing = computed(() => missingIn(card))
  const paying = ref(false)
  const payment: PaymentUnderWay = {
    by: 'card',
    reference: String(intent.invoice_id || name),
    name,
    sentAt: Date.now(),
    expected: expectPlan(intent.plan_id, order.seen),
  }
  /**
   * The payments that the buyer was asked about, before this dialog opened or in it. Another tab may begin one since:
   * that one is asked about before the charge.
   */
  let askedBefore = keptPayments()
  let gone = false

  const wipe = () => void Object.assign(card, emptyCard())

  tryOnScopeDispose(() => {
    gone = true
    wipe()
  })

  function end(type: 'positive' | 'info', text: string): Promise<boolean> {
    close()
    notify(type, text)
    return desk.refresh()
  }

  /** Closes the dialog without an outcome. From now on the plans' screen shows the payment, and asks about it. */
  function leaveOpen(text: string): void {
    showPayments()
    void end('info', text)
  }

  /**
   * Warns that there was no answer, or tells why the service broke. The warning stays until it is read, or until it is
   * known what became of the payment.
   */
  async function leaveUnknown(error?: unknown): Promise<void> {
    showPayments()
    close()
    const takeBack = passingNotice('warning', withReason(UNKNOWN, error), STAYS)
    void desk.refresh()
    await until(paymentsUnderWay).toMatch((all) => !all.some(({ reference }) => reference === payment.reference))
    takeBack()
  }

  /**
   * Tells of the success. The payment is kept until the plan shows it, so that the buyer is asked before paying again.
   */
  async function succeed(text: string): Promise<void> {
    // The plans' screen may have told of the success before this answer came.
    if (!isKept(payment)) return close()
    keepPayment({ ...payment, isPaid: true })
    await end('positive', text)
    showPayments()
  }

  function refuse(text: string): void {
    if (!endPayment(payment)) return
    notify('negative', text)
    void desk.refresh()
  }

  async function goToBank(address: string): Promise<void> {
    if (gone) {
      endPayment(payment)
      return notify('info', UNFINISHED, STAYS)
    }
    await leaveFor(address)
    if (gone) return
    if (isKept(payment)) return leaveOpen(BACK)
    // The bank has sent the payer to another page of this client, which has told the outcome.
    close()
    void desk.refresh()
  }

  async function conclude({ status, redirect_url, message }: CardPaymentAnswer): Promise<void> {
    if (status === 'requires_action' && isWebAddress(redirect_url)) return goToBank(redirect_url)
    if (status === 'pending') return leaveOpen(message || 'Payment is processing.')
    if (!status && !message) return void leaveUnknown()
    if (status !== 'succeeded') return refuse(message || 'Payment failed. Please try another card.')
    void succeed(message || 'Payment successful.')
  }

  function fail(error: unknown): void {
    logFailure(error, 'TagadaPay payment failed')
    if (hasUnknownOutcome(error)) void leaveUnknown(error)
    else refuse(apiErrorMessage(error, FAILED))
  }

  /**
   * Makes a token of the card, and then asks what has to be asked before a charge: the provider may take a minute, in
   * which the buyer may have paid elsewhere. Null if the buyer declines, if making the token fails, or once the screen
   * has gone.
   */
  async function makeToken(): Promise<CardToken | null> {
    const sameSession = sessionGuard()
    const isWanted = () => !gone && sameSession()
    try {
      const token = await tokenise({ ...card }, intent.environment === 'production' ? 'production' : 'development')
      if (!isWanted() || !(await mayPay(order, desk, isWanted, askedBefore))) return null
      askedBefore = keptPayments()
      return token
    } catch (error) {
      logFailure(error, 'TagadaPay payment failed')
      if (isWanted()) notify('negative', messageOf(error, FAILED))
      return null
    }
  }

  /** Sends the charge. What became of it is told even if the payer has left the screen by then. */
  async function send(token: CardToken): Promise<void> {
    const sameSession = sessionGuard()
    keepPayment(payment)
    try {
      const answer = await whilePageStays(charge(intent, token))
      if (sameSession()) await conclude(answer)
    } catch (error) {
      if (sameSession()) fail(error)
    }
  }

  async function pay(): Promise<void> {
    if (paying.value || missing.value.length) return
    paying.value = true
    const sameSession = sessionGuard()
    const token = await makeToken()
    if (token) await send(token)
    else if (!sameSession()) tellStepUndone()
    paying.value = false
  }

  return { card, missing, paying, pay, wipe }
}
