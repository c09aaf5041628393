import { computed } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { isRecent, openPayments, type OpenPayment } from '@/shared/outside/paymentsUnderWay'

/** Seats of one plan that may have been paid for, at one checkout or at several. */
interface SeatPayment extends OpenPayment {
  count: number
  /** The buyer's own seats when they were last counted. */
  held: number
}

const isSeatPayment = (value: unknown): value is SeatPayment =>
  isRecord(value) && typeof value.count === 'number' && typeof value.held === 'number' && isRecent(value.sentAt)

const payments = openPayments('seats under way', isSeatPayment)

/**
 * Remembers a plan's checkouts until their seats have come. Only the number of the buyer's own seats tells what became
 * of a payment.
 */
export function useSeatPayments(planId: number) {
  const name = { by: 'page', reference: String(planId) }
  const isOwn = ({ reference }: SeatPayment) => reference === name.reference
  const kept = () => payments.kept().find(isOwn)

  return {
    /** The payment that the screen asks the buyer about. */
    waiting: computed(() => payments.shown.value.find(isOwn)),
    kept,

    /** Notes a payment before the page leaves for the checkout. Returns a function that takes the note back. */
    begin(count: number, held: number): () => void {
      const former = kept()
      payments.keep({ ...name, sentAt: Date.now(), count: count + (former?.count ?? 0), held })
      return () => {
        if (former) payments.keep(former)
        else payments.end(name)
      }
    },

    /**
     * Compares the noted payment with the seats that the buyer owns by now. Returns how many of the paid seats have
     * come.
     */
    countArrived(own: number): number {
      const payment = kept()
      if (!payment) return 0
      const arrived = Math.max(0, own - payment.held)
      const count = payment.count - arrived
      if (count > 0) payments.keep({ ...payment, count, held: own })
      else payments.end(name)
      return arrived
    },

    show: () => payments.show(),
    end: () => void payments.end(name),
  }
}
