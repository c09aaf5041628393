import type { CreemTransactionList } from '../../creemTransaction'
import type { RevenueDashboardStats } from '../../revenue'
import type { Data } from '../answers'

/** What the staff see of the money that comes in. */
export interface AdminRevenueMethods {
  /** Pages count from 1. */
  adminCreemTransactions: (body: { page_number: number; page_size: number }) => Data<CreemTransactionList>
  adminRevenueDashboard: () => Data<Partial<RevenueDashboardStats>>
}
