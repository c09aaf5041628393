import { remoteCall } from '@/app/remoteCall'
import type { DematAccount } from '@/types/demateAccount'

export async function fetchDemateAccounts(): Promise<DematAccount[]> {
  return (await remoteCall('demateAccount', 'accountList')).data ?? []
}
