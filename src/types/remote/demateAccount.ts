import type { ActionAnswer } from '../api'
import type { DematAccount, SetupPreview } from '../demateAccount'
import type { Data } from './answers'

export interface DemateAccountMethods {
  accountList: () => Data<DematAccount[]>
  redirectUrlPreview: (body: { data: { broker: string; id?: number } }) => Data<Partial<SetupPreview>>
  /** Asks staff for a machine that sends the orders of one account or, without an `id`, of the user. */
  requestOrderManager: (body?: { data: { id?: number } } | { data?: undefined }) => ActionAnswer & Data<ActionAnswer>
}
