import { shallowRef, type ShallowRef } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { onDraftsForgotten, ownerHere } from '@/shared/forms/keptDrafts'
import { storedJson } from '@/shared/page/storedJson'

/** A payment that may have been made, and of which nobody knows yet what will become. */
export interface OpenPayment {
  /** Who takes it. */
  by: string
  /** Names it there, or tells it from others here. */
  reference: string
  sentAt: number
}
type Named = Pick<OpenPayment, 'by' | 'reference'>

/** `isNew`: its payer comes straight from paying. */
type Shown<Payment> = readonly (Payment & { isNew: boolean })[]

const DAY = 24 * 3_600_000
/** Within a day what was bought, or a receipt, tells what has become of a payment. */
export const isRecent = (time: unknown, days = 1) => Date.now() - Number(time) < days * DAY

const STORE = 'orvix_payments'
const stored = () => storedJson(STORE, isRecord, {})
/** Whether another tab has begun a payment, or learnt what became of one. */
export const tellsOfPayments = ({ key }: StorageEvent) => key === STORE
/** Nobody gets to see those of somebody else who has worked here. */
const ownKey = (key: string) => `${ownerHere()} ${key}`

function store(key: string, value: unknown): void {
  try {
    localStorage.setItem(STORE, JSON.stringify({ ...stored(), [ownKey(key)]: value || undefined }))
  } catch {
    // Without room for it there is none for a session either.
  }
}

const isSame = (one: Named) => (other: Named) => one.by === other.by && one.reference === other.reference

/**
 * Payments that must not be made twice. The page is gone while its reader pays elsewhere, and the way back may lead to
 * another tab.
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
  const keepAll = (payments: readonly Payment[]) => store(key, payments.length > 0 && payments)
  const isKept = (payment: Named) => kept().some(isSame(payment))

  // What another tab knows to be over is asked about nowhere.
  window.addEventListener('storage', () => {
    if (!shown.value.every(isKept)) shown.value = shown.value.filter(isKept)
  })

  return {
    kept,
    /** Those that the screen tells of. */
    shown: shown as Readonly<ShallowRef<Shown<Payment>>>,
    isKept,
    /** From the moment that money may move. It shows once `show` is called: until then an answer may be near. */
    keep: (payment: Payment) => keepAll([...kept().filter((other) => !isSame(payment)(other)), payment]),
    show(newest?: Named): void {
      shown.value = kept().map((payment) => ({ ...payment, isNew: Boolean(newest && isSame(newest)(payment)) }))
    },
    /** It is decided, or was not made. Tells whether that is news: whoever learns of it first tells the payer. */
    end(payment: Named): boolean {
      const all = kept()
      const left = all.filter((other) => !isSame(payment)(other))
      keepAll(left)
      shown.value = shown.value.filter((other) => !isSame(payment)(other))
      return left.length < all.length
    },
  }
}

const PLAN = 'payments under way'
const REQUEST = 'request under way'

export const openPlanPayments = <Payment extends OpenPayment>(isPayment: (value: unknown) => value is Payment) =>
  openPayments(PLAN, isPayment)

/** Staff have yet to decide whether the user gets another plan. */
export const noteRequest = (isOpen: boolean) => store(REQUEST, isOpen)

/** So many days a payment is waited for at the longest: one whose reference the payer has yet to submit. */
export const LONGEST = 7
const isAwaited = (payment: unknown) => isRecord(payment) && isRecent(payment.sentAt, LONGEST)

/** Whether the plan may change without another step of its user. */
export function isPlanAwaited(): boolean {
  const all = stored()
  if (all[ownKey(REQUEST)]) return true
  const payments = all[ownKey(PLAN)]
  return Array.isArray(payments) && payments.some(isAwaited)
}
