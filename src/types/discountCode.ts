/** A discount code for the checkout of a payment provider. */
export interface DiscountCode {
  id: number | string
  code?: string
  name?: string
  /** "percentage" or "fixed". */
  type?: string
  percentage?: number | null
  /** In hundredths of the currency's unit. */
  amount_cents?: number | null
  currency?: string | null
  /** "once", "forever" or "repeating". */
  duration?: string
  /** The provider's products for which the code is valid. */
  applies_to_provider_product_ids?: (number | string)[] | null
  redeem_count?: number
  /** The status in the provider's own words. */
  status?: string
  provider_discount_id?: number | string
}

/** A discount code to create at a payment provider. Fields that its kind doesn't use are null. */
export interface NewDiscountCode {
  name: string
  /** With null, the provider makes up a code. */
  code: string | null
  type: string
  duration: string
  percentage: number | null
  amount_cents: number | null
  currency: string | null
  max_redemptions: number | null
  duration_in_months: number | null
  applies_to_plan_ids: number[]
}
