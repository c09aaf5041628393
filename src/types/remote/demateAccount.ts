import type { ActionAnswer } from '../api'
import type { DematAccount } from '../demateAccount'
import type { Data } from './answers'

export interface DemateAccountMethods {
  accountList: () => Data<DematAccount[]>
  requestOrderManager: () => ActionAnswer & Data<ActionAnswer>
}
