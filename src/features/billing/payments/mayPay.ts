import { confirmAction, type Question } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import type { PlanCatalogue } from '@/types/billing'
import { claimIn, planHeld, priceOf, visiblePlans } from '../plans/catalogue'
import { pendingTexts } from '../plans/planTexts'
import type { Order, PaymentDesk } from './payment'
import { isUnsure, keptPayments, showPayments, type PaymentUnderWay } from './underWay'

function claimText(catalogue: PlanCatalogue | null): string {
  const claim = claimIn(catalogue)
  if (!claim) return ''
  const { title, text } = pendingTexts(claim)
  return `${title}. ${text}`
}

/** Tells what has changed since the buyer chose; empty if nothing has. */
function changeSince({ plan, term, seen }: Order, now: PlanCatalogue): string {
  if (planHeld(now) !== planHeld(seen)) {
    return `Your plan has changed meanwhile: you are on ${now.currentPlan?.name ?? 'no plan'} now.`
  }
  if (claimText(now) !== claimText(seen))
    return claimText(now) || 'Your former payment claim has been decided meanwhile.'
  const offered = visiblePlans(now.plans).find(({ id }) => id === plan.id)
  const sameTerm = offered?.terms?.find(({ id }) => id === term?.id)
  if (!offered || (term && !sameTerm)) return `${plan.name} is no longer on offer as you have seen it.`
  return priceOf(offered, sameTerm) === priceOf(plan, term) ? '' : `The price of ${plan.name} has changed meanwhile.`
}

/**
 * Loads the plans, and checks whether all is still as it was when the buyer chose. If not, a notice says what has
 * changed.
 */
async function isAsSeen(order: Order, { catalogue, load }: PaymentDesk): Promise<boolean> {
  if (!(await load()) || !catalogue.value) return false
  const change = changeSince(order, catalogue.value)
  if (change)
    notify('warning', `${change} No new payment was started: please look at the plans again.`, { timeout: 10_000 })
  return !change
}

function waitsFor({ by, name, isPaid }: PaymentUnderWay): string {
  if (isPaid) return `You have paid for ${name}: your plan is about to change.`
  if (by === 'upi')
    return `If you have paid for ${name} by UPI, submit that payment’s reference instead, further up on this page.`
  if (by === 'page') return `If you have paid for ${name} already, your plan changes once that is confirmed.`
  return `Your payment for ${name} is still being confirmed.`
}

const PAID = { title: 'Pay once more?', ok: 'Pay all the same' }
const PERHAPS_PAID = { title: 'Have you paid already?', ok: 'No, pay now', color: 'primary' }

/**
 * What to ask buyers who may have paid already; null if there is nothing to ask. Payments in `askedBefore` are not
 * asked about a second time.
 */
function questionBefore({ seen }: Order, askedBefore?: readonly PaymentUnderWay[]): Question | null {
  const claim = claimText(seen)
  const wasAsked = ({ by, reference }: PaymentUnderWay) =>
    askedBefore?.some((payment) => payment.by === by && payment.reference === reference)
  // While a claim waits for staff, no other UPI reference can be submitted.
  const open = keptPayments().filter((payment) => !wasAsked(payment) && (!claim || payment.by !== 'upi'))
  const waiting = open.map(waitsFor)
  const isClaimNews = claim !== '' && !askedBefore
  if (isClaimNews) waiting.push(`${claim} Until then no other UPI payment can be verified.`)
  if (!waiting.length) return null
  // Whoever has only looked at a provider's page or a UPI app has paid nothing yet: the question allows for that.
  const words = open.every(isUnsure) && !isClaimNews ? PERHAPS_PAID : PAID
  return { ...words, message: waiting.join(' '), danger: true, escapable: true }
}

/**
 * Checks whether the buyer still wants to pay, as the last thing before an order or a charge is sent: all has to be as
 * they have seen it, and whoever may have paid already is asked. The dialog of a card hands over the payments about
 * which the buyer was asked already. `isWanted` tells whether the answer still counts.
 */
export async function mayPay(
  order: Order,
  desk: PaymentDesk,
  isWanted: () => boolean,
  askedBefore?: readonly PaymentUnderWay[],
): Promise<boolean> {
  if (!(await isAsSeen(order, desk)) || !isWanted()) return false
  const question = questionBefore(order, askedBefore)
  if (!question) return true
  const asked = keptPayments()
  // The question may stay open for long, so that a yes is followed by another look.
  if (await confirmAction(question)) return isWanted() && mayPay(order, desk, isWanted, asked)
  // The payments in question may have been begun in another tab: from now on this one shows them, too.
  showPayments()
  return false
}
