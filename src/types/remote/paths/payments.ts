import type { UpiReturnDetails } from '../../billing'
import type { Data } from '../answers'

export interface UpiReturnPaths {
  /** What a link back to a payment is about. It tells it once. */
  'GET /upi/return/:reference': () => Data<UpiReturnDetails>
}
