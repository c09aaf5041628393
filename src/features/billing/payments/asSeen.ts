import { confirmAction } from '@/shared/steps/confirmAction'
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

/** What has changed since the buyer chose; empty when all is as it was. */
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

/** Loads the plans, and tells the buyer when something is no longer as it was when they chose. */
export async function isAsSeen(order: Order, { catalogue, load }: PaymentDesk): Promise<boolean> {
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

/** Who may have paid already is asked first: once the checkout has begun, only of payments begun elsewhere since. */
export async function isWantedAgain({ seen }: Order, told?: readonly PaymentUnderWay[]): Promise<boolean> {
  const claim = claimText(seen)
  const isTold = ({ by, reference }: PaymentUnderWay) =>
    told?.some((payment) => payment.by === by && payment.reference === reference)
  // No other reference can be submitted while a claim waits for staff.
  const open = keptPayments().filter((payment) => !isTold(payment) && (!claim || payment.by !== 'upi'))
  const waiting = open.map(waitsFor)
  const isClaimNews = claim !== '' && !told
  if (isClaimNews) waiting.push(`${claim} Until then no other UPI payment can be verified.`)
  if (!waiting.length) return true
  // Whoever has only looked at a way to pay has yet to pay for the first time.
  const words = open.every(isUnsure) && !isClaimNews ? PERHAPS_PAID : PAID
  const isWanted = await confirmAction({ ...words, message: waiting.join(' '), danger: true, escapable: true })
  // Another tab may have begun what the question was about.
  if (!isWanted) showPayments()
  return isWanted
}
