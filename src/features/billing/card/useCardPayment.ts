import { tryOnScopeDispose } from '@vueuse/core'
import { computed, reactive, ref } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { buildSettings } from '@/shared/buildSettings'
import { leaveFor } from '@/shared/checkoutPage'
import { apiErrorMessage, hasUnknownOutcome, logFailure, messageOf, ServiceFailure } from '@/shared/failures'
import { isWebAddress } from '@/shared/links'
import { isNativeApp } from '@/shared/nativeApp'
import { notify } from '@/shared/notify'
import { sessionGuard } from '@/shared/sessionGuard'
import type { CardPaymentAnswer, CardPaymentIntent } from '@/types/billing'
import { emptyCard, isComplete } from './card'
import { tokenise, type CardToken } from './tokeniser'

/** Banks take their time. */
const TIMEOUT = 90_000
const STAYS = { timeout: 0, actions: [{ label: 'OK', color: 'white' }] }

const FAILED = 'Payment failed. Please try again.'
const UNKNOWN =
  'We got no answer to your payment, so it may have gone through. Please don’t pay again: your plan and your receipts show it once it has.'
const UNFINISHED = 'Your bank still had to confirm the payment. Nothing was charged.'
const BACK = 'Have you confirmed the payment at your bank? Then your plan changes here within a few minutes.'

interface CardPaymentScreen {
  intent: CardPaymentIntent
  /** Closes the dialog. */
  close: () => void
  refresh: () => Promise<unknown>
}

/** Where the bank sends the payer back to. The phone app's own page has no web address. */
function returnUrl(): string {
  const { origin, pathname } = window.location
  const site = isNativeApp() ? new URL(buildSettings.productionOrigin).origin : origin
  return `${site}${pathname}?checkout=success&provider=tagadapay`
}

/** A page that is closed or loaded anew can't tell what became of a charge: the payer is asked first. */
async function whilePageStays<T>(request: Promise<T>): Promise<T> {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault()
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
  return answerData<CardPaymentAnswer | null>(answer) ?? {}
}

export function useCardPayment({ intent, close, refresh }: CardPaymentScreen) {
  const card = reactive(emptyCard())
  const paying = ref(false)
  let gone = false

  const wipe = () => void Object.assign(card, emptyCard())

  tryOnScopeDispose(() => {
    gone = true
    wipe()
  })

  function end(type: 'positive' | 'info' | 'warning', text: string, options = {}): void {
    close()
    notify(type, text, options)
    void refresh()
  }

  async function goToBank(address: string): Promise<void> {
    if (gone) return notify('info', UNFINISHED)
    await leaveFor(address)
    if (!gone) end('info', BACK)
  }

  async function conclude({ status, redirect_url, message }: CardPaymentAnswer): Promise<void> {
    if (status === 'requires_action' && isWebAddress(redirect_url)) return goToBank(redirect_url)
    if (status === 'succeeded') return end('positive', message || 'Payment successful.')
    if (status === 'pending') return end('info', message || 'Payment is processing.')
    if (!status && !message) return end('warning', UNKNOWN, STAYS)
    notify('negative', message || 'Payment failed. Please try another card.')
  }

  function fail(error: unknown): void {
    logFailure(error, 'TagadaPay payment failed')
    if (hasUnknownOutcome(error)) return end('warning', UNKNOWN, STAYS)
    const own = error instanceof ServiceFailure ? '' : messageOf(error, '')
    notify('negative', own || apiErrorMessage(error, FAILED))
  }

  /** Nothing is charged once the screen has gone. What became of a charge that was sent is told wherever the payer is. */
  async function pay(): Promise<void> {
    if (paying.value || !isComplete(card)) return
    paying.value = true
    const sameSession = sessionGuard()
    let isSent = false
    try {
      const token = await tokenise({ ...card }, intent.environment === 'production' ? 'production' : 'development')
      if (gone || !sameSession()) return
      isSent = true
      const answer = await whilePageStays(charge(intent, token))
      if (sameSession()) await conclude(answer)
    } catch (error) {
      if (sameSession() && (isSent || !gone)) fail(error)
    } finally {
      paying.value = false
    }
  }

  return { card, isComplete: computed(() => isComplete(card)), paying, pay, wipe }
}
