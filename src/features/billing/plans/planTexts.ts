import { isPaid } from '@/shared/catalogues/plans'
import { toNumber } from '@/shared/formats/formatters'
import { formatTime } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { PendingPlanRequest, PlanCatalogue, PlanOnOffer, PlanSubscription } from '@/types/billing'

const LONG_DATE = { day: '2-digit', month: 'short', year: 'numeric' } as const

export function planSummary(plan?: PlanOnOffer | null): string {
  const trading = plan?.isLiveAllowed ? 'Live + Paper trading' : 'Paper trading only'
  return plan?.maxBotLimit == null ? trading : `${trading} · ${plan.maxBotLimit} bots max`
}

function timeLeft(told: unknown): string {
  const days = toNumber(told)
  if (days <= 0) return 'expires today'
  return `${days} day${days === 1 ? '' : 's'} left`
}

/** Tells until when the plan is paid for; empty if it has no end to tell. */
export function expiryLine(subscription?: PlanSubscription | null): string {
  if (!subscription) return ''
  const { is_lifetime, status, grace_ends_at, expires_at, term_label, days_left } = subscription
  if (is_lifetime) return 'Lifetime access — never expires'
  if (status === 'grace') return `Renewal overdue — grace ends ${formatTime(grace_ends_at, LONG_DATE)}`
  if (!expires_at) return ''
  return `${term_label || 'Paid term'} · expires ${formatTime(expires_at, LONG_DATE)} · ${timeLeft(days_left)}`
}

export function pendingTexts({ payment_method, requested_plan_name, payment_reference }: PendingPlanRequest) {
  const isClaim = payment_method === 'upi'
  const title = isClaim ? 'UPI payment under verification' : 'Plan upgrade request pending'
  const reference = payment_reference ? ` (ref: ${payment_reference})` : ''
  return {
    title: requested_plan_name ? `${title} — ${requested_plan_name}` : title,
    text: isClaim
      ? `Payment${reference} received. Verification usually takes 15–30 minutes — your plan activates after approval.`
      : 'Your upgrade request is being reviewed by our team.',
  }
}

/** The text of the button on a plan's card, and whether there is anything to buy. */
export function purchaseOf(plan: PlanOnOffer, { currentPlan, subscription }: PlanCatalogue) {
  const isCurrent = plan.id === currentPlan?.id
  if (isCurrent) {
    const canRenew = isPaid(plan) && !subscription?.is_lifetime
    return { label: canRenew ? 'Renew Plan' : 'Current Plan', isOpen: canRenew }
  }
  return isPaid(plan) ? { label: 'Upgrade Now', isOpen: true } : { label: 'Free Plan', isOpen: false }
}

export function planDescription(plan: PlanOnOffer): string {
  if (!isPaid(plan))
    return 'Perfect for testing strategies without risking real capital. Upgrade when ready for live trading.'
  const bots = `up to ${plan.maxBotLimit ?? '—'} concurrent bots`
  return plan.isLiveAllowed
    ? `Full access with ${bots}. Includes both live broker routing and paper trading for testing.`
    : `Paper trading with ${bots}. Live trading needs another plan.`
}

export const planFeatures = ({ maxBotLimit, isLiveAllowed }: PlanOnOffer) => [
  { text: `Up to ${maxBotLimit ?? '—'} bots`, isIncluded: true },
  { text: 'Paper trading', isIncluded: true },
  { text: isLiveAllowed ? 'Live trading' : 'Live trading not included', isIncluded: Boolean(isLiveAllowed) },
  { text: 'Telegram alerts', isIncluded: true },
  { text: 'Trade logs and reports', isIncluded: true },
]

const ICONS: readonly (readonly [names: RegExp, icon: string])[] = [
  [/lifetime/, 'all_inclusive'],
  [/pro|premium/, 'workspace_premium'],
  [/plus|advanced|growth/, 'rocket_launch'],
  [/standard|basic|starter/, 'bolt'],
  [/free|paper/, 'eco'],
]

const TONES: readonly (readonly [names: RegExp, tone: Tone])[] = [
  [/lifetime|pro|premium/, 'warn'],
  [/plus|advanced|growth/, 'info'],
]

const firstIn = <Value>(list: readonly (readonly [RegExp, Value])[], name: string) =>
  list.find(([names]) => names.test(name.toLowerCase()))?.[1]

export const planMark = (name: string): { icon: string; tone: Tone } => ({
  icon: firstIn(ICONS, name) ?? 'auto_awesome',
  tone: firstIn(TONES, name) ?? 'neutral',
})
