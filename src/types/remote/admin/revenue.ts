import type { CreemTransactionList } from '../../creemTransaction'
import type { RevenueDashboardStats } from '../../revenue'
import type { Data } from '../answers'

/** Requests of the staff about revenue. */
export interface AdminRevenueMethods {
  /** Pages are counted from 1. */
  adminCreemTransactions: (body: { page_number: number; page_size: number }) => Data<CreemTransactionList>
  adminRevenueDashboard: () => Data<Partial<RevenueDashboardStats>>
}
