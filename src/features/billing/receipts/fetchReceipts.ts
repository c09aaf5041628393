import { answerFields, remoteCall } from '@/app/remoteCall'
import type { PlanInvoice } from '@/types/wallet'

export async function fetchReceipts(): Promise<PlanInvoice[]> {
  const { invoices } = answerFields<{ invoices: PlanInvoice[] | null }>(await remoteCall('users', 'listInvoices'))
  return invoices ?? []
}
