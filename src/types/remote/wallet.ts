import type { PlanInvoice, WalletAnswer } from '../wallet'
import type { Data } from './answers'

/** What the signed-in user has paid, and holds. */
export interface WalletMethods {
  getWalletUsageAndBalances: () => Data<WalletAnswer>
  listInvoices: () => Data<{ invoices?: PlanInvoice[] | null }>
}
