import { computed } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { isRecent, openPayments, type OpenPayment } from '@/shared/outside/paymentsUnderWay'

/** Seats of one plan that may be paid for, at one checkout or at several. */
interface SeatPayment extends OpenPayment {
  count: number
  /** The buyer's own seats when they were last counted. */
  held: number
}

const isSeatPayment = (value: unknown): value is SeatPayment =>
  isRecord(value) && typeof value.count === 'number' && typeof value.held === 'number' && isRecent(value.sentAt)

const payments = openPayments('seats under way', isSeatPayment)

/** What is kept of a plan's checkouts: nothing but the buyer's own seats tells what became of them. */
export function useSeatPayments(planId: number) {
  const name = { by: 'page', reference: String(planId) }
  const isOwn = ({ reference }: SeatPayment) => reference === name.reference
  const kept = () => payments.kept().find(isOwn)

  return {
    /** What the buyer is told of. */
    waiting: computed(() => payments.shown.value.find(isOwn)),
    kept,

    /** Before the page leaves for a checkout. Returns how to take that back. */
    begin(count: number, held: number): () => void {
      const former = kept()
      payments.keep({ ...name, sentAt: Date.now(), count: count + (former?.count ?? 0), held })
      return () => void (former ? payments.keep(former) : payments.end(name))
    },

    /** Compares with the seats that the buyer has by now, and tells how many of those paid for have come. */
    count(own: number): number {
      const payment = kept()
      if (!payment) return 0
      const come = Math.max(0, own - payment.held)
      const count = payment.count - come
      if (count > 0) payments.keep({ ...payment, count, held: own })
      else payments.end(name)
      return come
    },

    show: () => payments.show(),
    end: () => void payments.end(name),
  }
}
