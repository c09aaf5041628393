import { shallowRef, type ShallowRef } from 'vue'
import { keepWriting, keptWriting, onDraftsForgotten } from '@/shared/keptDrafts'
import { isRecord } from '@/shared/storedJson'

/** A payment that has been sent on its way, and of which nobody knows yet what will become. */
export interface PaymentUnderWay {
  /** Who is asked about it. */
  by: 'card' | 'zelvo'
  /** Names it there. */
  reference: string
  /** What it is for. */
  name: string
  sentAt: number
}

const KEY = 'payments under way'
/** By then plan and receipts tell what has become of it. */
const LONGEST = 24 * 3_600_000

const isPayment = (value: unknown): value is PaymentUnderWay =>
  isRecord(value) && typeof value.reference === 'string' && Date.now() - Number(value.sentAt) < LONGEST

/** Kept with what the person has written in this tab, for as long and as safely. */
function kept(): PaymentUnderWay[] {
  const { payments } = keptWriting(KEY)
  return Array.isArray(payments) ? payments.filter(isPayment) : []
}

export interface ShownPayment extends PaymentUnderWay {
  /** Its payer comes straight from paying. */
  isNew: boolean
}

const shown = shallowRef<readonly ShownPayment[]>([])
onDraftsForgotten(() => (shown.value = []))

/** Those that are asked about, and shown, while the plans are on screen. */
export const paymentsUnderWay: Readonly<ShallowRef<readonly ShownPayment[]>> = shown

const isSame = (one: PaymentUnderWay) => (other: PaymentUnderWay) =>
  one.by === other.by && one.reference === other.reference

/** From the moment that money may move. It shows once `showPayments` is called: until then an answer may be near. */
export function keepPayment(payment: PaymentUnderWay): void {
  const others = kept().filter((other) => !isSame(payment)(other))
  keepWriting(KEY, { payments: [...others, payment] })
}

export function showPayments(newest?: PaymentUnderWay): void {
  shown.value = kept().map((payment) => ({ ...payment, isNew: payment.reference === newest?.reference }))
}

/** It is decided. Tells whether that is news: whoever learns of it first tells the payer. */
export function endPayment(payment: PaymentUnderWay): boolean {
  const all = kept()
  const left = all.filter((other) => !isSame(payment)(other))
  keepWriting(KEY, left.length ? { payments: left } : {})
  shown.value = shown.value.filter((other) => !isSame(payment)(other))
  return left.length < all.length
}
