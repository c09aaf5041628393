import { shallowRef, type ShallowRef } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { onDraftsForgotten, ownerHere } from '@/shared/forms/keptDrafts'
import { storedJson } from '@/shared/page/storedJson'

/** A payment that may have been made, and whose outcome is still open. */
export interface OpenPayment {
  /** The way of paying, as "card". */
  by: string
  /** Tells the payment from others of the same way, as an invoice's id does. */
  reference: string
  sentAt: number
}
type Named = Pick<OpenPayment, 'by' | 'reference'>

/** Payments as a screen shows them. `isNew`: the payer comes straight from paying. */
type Shown<Payment> = readonly (Payment & { isNew: boolean })[]

const DAY = 24 * 3_600_000
/** Tells whether a payment is recent enough to be waited for. Usually its outcome is known within a day. */
export const isRecent = (time: unknown, days = 1) => Date.now() - Number(time) < days * DAY

const STORE = 'orvix_payments'
const stored = () => storedJson(STORE, isRecord, {})
/** Tells whether another tab has begun a payment, or has learnt what became of one. */
export const tellsOfPayments = ({ key }: StorageEvent) => key === STORE
/** Names an entry after the person who works here, since nobody may see the payments of others who use this browser. */
const ownKey = (key: string) => `${ownerHere()} ${key}`

/** Stores a value for the person who works here. `undefined` takes the former one away. */
function store(key: string, value: unknown): void {
  try {
    localStorage.setItem(STORE, JSON.stringify({ ...stored(), [ownKey(key)]: value }))
  } catch {
    // Without room in the storage nothing is kept: a session could not be stored then either.
  }
}

const isSame = (one: Named, other: Named) => one.by === other.by && one.reference === other.reference

/** Leaves one payment out of several. */
const without = <Payment extends Named>(payments: readonly Payment[], payment: Named) =>
  payments.filter((other) => !isSame(other, payment))

/**
 * Keeps payments that must not be made twice. They are stored for all tabs, since the page is gone while the payer pays
 * elsewhere, and the way back may lead to another tab.
 */
export function openPayments<Payment extends OpenPayment>(
  key: string,
  isPayment: (value: unknown) => value is Payment,
) {
  const shown = shallowRef<Shown<Payment>>([])
  onDraftsForgotten(() => (shown.value = []))

  function kept(): Payment[] {
    const payments = stored()[ownKey(key)]
    return Array.isArray(payments) ? payments.filter(isPayment) : []
  }
  const keepAll = (payments: readonly Payment[]) => store(key, payments.length ? payments : undefined)
  const isKept = (payment: Named) => kept().some((other) => isSame(other, payment))

  // Another tab may have learnt the outcome of a payment: then this one asks about it no longer.
  window.addEventListener('storage', () => {
    if (!shown.value.every(isKept)) shown.value = shown.value.filter(isKept)
  })

  return {
    kept,
    /** The payments that the screen shows. */
    shown: shown as Readonly<ShallowRef<Shown<Payment>>>,
    isKept,
    /**
     * Keeps a payment from the moment that money may move. The screen shows it only after `show`, since the answer may
     * come at once.
     */
    keep: (payment: Payment) => keepAll([...without(kept(), payment), payment]),
    show(newest?: Named): void {
      shown.value = kept().map((payment) => ({ ...payment, isNew: Boolean(newest && isSame(newest, payment)) }))
    },
    /**
     * Ends a payment that is decided, or was not made. Tells whether that is news: whoever learns of it first tells the
     * payer.
     */
    end(payment: Named): boolean {
      const all = kept()
      const left = without(all, payment)
      keepAll(left)
      shown.value = without(shown.value, payment)
      return left.length < all.length
    },
  }
}

const PLAN = 'payments under way'
const REQUEST = 'request under way'

export const openPlanPayments = <Payment extends OpenPayment>(isPayment: (value: unknown) => value is Payment) =>
  openPayments(PLAN, isPayment)

/** Notes whether staff have yet to decide on the user's request for another plan. */
export const noteRequest = (isOpen: boolean) => store(REQUEST, isOpen || undefined)

/**
 * The most days that a payment is waited for. A UPI payment takes longest: its payer may be slow to submit the
 * reference.
 */
export const MOST_DAYS = 7
const isAwaited = (payment: unknown) => isRecord(payment) && isRecent(payment.sentAt, MOST_DAYS)

/** Tells whether the user's plan may still change without another step of theirs. */
export function isPlanAwaited(): boolean {
  const all = stored()
  if (all[ownKey(REQUEST)]) return true
  const payments = all[ownKey(PLAN)]
  return Array.isArray(payments) && payments.some(isAwaited)
}
