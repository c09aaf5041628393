import { shallowRef, type ShallowRef } from 'vue'
import { keepWriting, keptWriting, onDraftsForgotten } from '@/shared/keptDrafts'
import { isRecord } from '@/shared/storedJson'
import type { PlanCatalogue, UpiPaymentRequest } from '@/types/billing'
import { planHeld } from '../plans/catalogue'

/** A payment that may have been made, and of which nobody knows yet what will become. */
export interface PaymentUnderWay {
  /** Who takes it. Whether anything was paid on a provider's own page or in a UPI app, only the payer knows. */
  by: 'card' | 'zelvo' | 'page' | 'upi'
  /** Names it there, or tells it from others here. */
  reference: string
  /** What it is for. */
  name: string
  sentAt: number
  /** For one that nobody can be asked about: the plan that will tell of it, and what the payer had before. */
  expected?: { planId: number; held: string }
  /** What its reference is submitted for. */
  request?: UpiPaymentRequest
}

const KEY = 'payments under way'
/** By then plan and receipts tell what has become of it. */
const LONGEST = 24 * 3_600_000

const isRequest = (value: unknown) =>
  isRecord(value) && typeof value.plan_id === 'number' && typeof value.upi_id === 'string'

/** Until its reference is submitted, nothing tells of a UPI payment but this. */
const isPayment = (value: unknown): value is PaymentUnderWay =>
  isRecord(value) &&
  typeof value.reference === 'string' &&
  (value.by === 'upi' ? isRequest(value.request) : Date.now() - Number(value.sentAt) < LONGEST)

/** Kept with what the person has written in this tab, for as long and as safely. */
export function keptPayments(): PaymentUnderWay[] {
  const { payments } = keptWriting(KEY)
  return Array.isArray(payments) ? payments.filter(isPayment) : []
}

export interface ShownPayment extends PaymentUnderWay {
  /** Its payer comes straight from paying. */
  isNew: boolean
}

const shown = shallowRef<readonly ShownPayment[]>([])
onDraftsForgotten(() => (shown.value = []))

/** Those that are shown while the plans are on screen, and that are told of before another payment. */
export const paymentsUnderWay: Readonly<ShallowRef<readonly ShownPayment[]>> = shown

type Named = Pick<PaymentUnderWay, 'by' | 'reference'>
const isSame = (one: Named) => (other: Named) => one.by === other.by && one.reference === other.reference

export const isKept = (payment: Named) => keptPayments().some(isSame(payment))

/** From the moment that money may move. It shows once `showPayments` is called: until then an answer may be near. */
export function keepPayment(payment: PaymentUnderWay): void {
  const others = keptPayments().filter((other) => !isSame(payment)(other))
  keepWriting(KEY, { payments: [...others, payment] })
}

export function showPayments(newest?: Named): void {
  shown.value = keptPayments().map((payment) => ({ ...payment, isNew: Boolean(newest && isSame(newest)(payment)) }))
}

/** It is decided, or was not made. Tells whether that is news: whoever learns of it first tells the payer. */
export function endPayment(payment: Named): boolean {
  const all = keptPayments()
  const left = all.filter((other) => !isSame(payment)(other))
  keepWriting(KEY, left.length ? { payments: left } : {})
  shown.value = shown.value.filter((other) => !isSame(payment)(other))
  return left.length < all.length
}

export const isUnsure = ({ by }: PaymentUnderWay) => by === 'page' || by === 'upi'

export const expectPlan = (planId: number, seen: PlanCatalogue | null): PaymentUnderWay['expected'] =>
  seen ? { planId, held: planHeld(seen) } : undefined

export const hasArrived = ({ expected }: PaymentUnderWay, now: PlanCatalogue | null): boolean =>
  expected !== undefined && expected.planId === now?.currentPlan?.id && expected.held !== planHeld(now)

/** Nobody is asked about these: they are over once the payer has what they were for. */
export function endArrived(now: PlanCatalogue | null): void {
  for (const payment of keptPayments()) if (isUnsure(payment) && hasArrived(payment, now)) endPayment(payment)
}
