import type { ActionAnswer } from '../../api'
import type { DiscountCode, NewDiscountCode } from '../../discountCode'
import type { Data } from '../answers'

/** The codes that payment providers take off their prices for. */
export interface AdminDiscountCodeMethods {
  adminDiscountCodesList: (body: { provider: string }) => Data<DiscountCode[]>
  /** Fetches what the provider knows of one code. */
  adminDiscountCodeSync: (body: { data: { provider: string; discount_code: string } }) => ActionAnswer
  adminDiscountCodeCreate: (body: { data: { provider: string } & NewDiscountCode }) => ActionAnswer
  adminDiscountCodeDelete: (body: {
    data: { provider: string; provider_discount_id?: number | string }
  }) => ActionAnswer
}
