import type { PlanInvoice, WalletAnswer } from '../wallet'
import type { Data } from './answers'

/** Requests about the user's wallet and invoices. */
export interface WalletMethods {
  getWalletUsageAndBalances: () => Data<WalletAnswer>
  listInvoices: () => Data<{ invoices?: PlanInvoice[] | null }>
}
