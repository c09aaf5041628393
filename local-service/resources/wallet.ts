import type { WalletMethods } from '@/types/remote/wallet'
import type { Serves } from '../http/serves'
import { receiptsOf } from '../world/billing/receipts'
import { walletOf } from '../world/billing/wallet'

export const walletMethods: Serves<'users', keyof WalletMethods> = {
  getWalletUsageAndBalances: { flat: ({ world, user }) => ({ data: walletOf(world, user) }) },
  listInvoices: { flat: ({ world, user }) => ({ data: { invoices: receiptsOf(world, user.id) } }) },
}
