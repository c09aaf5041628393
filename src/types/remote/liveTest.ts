import type { FundsCheck, StaticIpCheck, TokenCheck } from '../liveTest'
import type { Data } from './answers'

/** Checks whether the user can trade with real money. */
export interface LiveTestMethods {
  checkToken: () => Data<TokenCheck>
  getStaticIpConfig: () => Data<StaticIpCheck>
  checkFunds: () => Data<FundsCheck>
}
