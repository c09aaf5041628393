/** A code that a payment provider's checkout takes. */
export interface DiscountCode {
  id: number | string
  code?: string
  name?: string
  /** "percentage" or "fixed". */
  type?: string
  percentage?: number | null
  /** Hundredths of the currency's unit. */
  amount_cents?: number | null
  currency?: string | null
  /** "once", "forever" or "repeating". */
  duration?: string
  /** The provider's products that it lowers the price of. */
  applies_to_provider_product_ids?: (number | string)[] | null
  redeem_count?: number
  /** In the provider's own words. */
  status?: string
  provider_discount_id?: number | string
}

/** What staff ask the provider for. Members that the kind of discount doesn't have are null. */
export interface NewDiscountCode {
  name: string
  /** null: the provider makes one up. */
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
