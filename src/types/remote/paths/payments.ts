import type { UpiReturnDetails } from '../../billing'
import type { Data } from '../answers'

export interface UpiReturnPaths {
  /** Fetches the payment that a return link belongs to. The service answers only once for each link. */
  'GET /upi/return/:reference': () => Data<UpiReturnDetails>
}
