import type { ActionAnswer } from '../../api'
import type { DiscountCode, NewDiscountCode } from '../../discountCode'
import type { Data } from '../answers'

/** Requests about the discount codes of payment providers. */
export interface AdminDiscountCodeMethods {
  adminDiscountCodesList: (body: { provider: string }) => Data<DiscountCode[]>
  /** Fetches one code anew from its provider. */
  adminDiscountCodeSync: (body: { data: { provider: string; discount_code: string } }) => ActionAnswer
  adminDiscountCodeCreate: (body: { data: { provider: string } & NewDiscountCode }) => ActionAnswer
  adminDiscountCodeDelete: (body: {
    data: { provider: string; provider_discount_id?: number | string }
  }) => ActionAnswer
}
