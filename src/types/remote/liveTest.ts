import type { FundsCheck, StaticIpCheck, TokenCheck } from '../liveTest'
import type { Data } from './answers'

/** The checks before somebody trades with real money. */
export interface LiveTestMethods {
  checkToken: () => Data<TokenCheck>
  getStaticIpConfig: () => Data<StaticIpCheck>
  checkFunds: () => Data<FundsCheck>
}
