import { remoteCall } from '@/app/remoteCall'
import { accepted } from '@/shared/failures'
import type { DematAccount } from '@/types/demateAccount'

export async function fetchDemateAccounts(): Promise<DematAccount[]> {
  return accepted(await remoteCall<{ data?: DematAccount[] | null }>('demateAccount', 'accountList')).data ?? []
}
