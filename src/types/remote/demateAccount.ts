import type { ActionAnswer } from '../api'
import type { DematAccount, SetupPreview } from '../demateAccount'
import type { Data } from './answers'

export interface DemateAccountMethods {
  accountList: () => Data<DematAccount[]>
  redirectUrlPreview: (body: { data: { broker: string; id?: number } }) => Data<Partial<SetupPreview>>
  /** For an account, or for the user alone. */
  requestOrderManager: (body?: { data: { id?: number } } | { data?: undefined }) => ActionAnswer & Data<ActionAnswer>
}
