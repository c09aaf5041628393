import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { PlanInvoice } from '@/types/wallet'

export async function fetchReceipts(): Promise<PlanInvoice[]> {
  const { invoices } = answerFields(await remoteCall('users', 'listInvoices'))
  return recordsOf(invoices)
}
