import type { DiscountCode } from '@/types/discountCode'

/** A discount code as the provider keeps it. */
export interface ProviderDiscount extends DiscountCode {
  id: number
  code: string
  /**
   * Whether the code was made on the provider's own pages. The service only learns of it when staff ask for it by name.
   */
  isUnheardOf?: boolean
}

const products = (...planIds: number[]) => planIds.map((id) => `prod_orvix_${id}`)

const CODES: Omit<ProviderDiscount, 'id' | 'provider_discount_id'>[] = [
  {
    code: 'WELCOME20',
    name: 'Welcome offer',
    type: 'percentage',
    percentage: 20,
    duration: 'once',
    applies_to_provider_product_ids: products(2, 3),
    redeem_count: 41,
    status: 'active',
  },
  {
    code: 'ANNUAL10',
    name: 'Ten dollars off each renewal',
    type: 'fixed',
    amount_cents: 1_000,
    currency: 'USD',
    duration: 'forever',
    applies_to_provider_product_ids: products(3),
    redeem_count: 7,
    status: 'active',
  },
  {
    code: 'DIWALI25',
    name: 'Festival season',
    type: 'percentage',
    percentage: 25,
    duration: 'repeating',
    applies_to_provider_product_ids: [],
    redeem_count: 112,
    status: 'expired',
  },
  {
    code: 'PARTNER15',
    name: 'Partner programme',
    type: 'percentage',
    percentage: 15,
    duration: 'once',
    applies_to_provider_product_ids: products(3),
    redeem_count: 0,
    status: 'active',
    isUnheardOf: true,
  },
]

export const usualDiscounts = (): ProviderDiscount[] =>
  CODES.map((code, place) => ({ ...code, id: place + 1, provider_discount_id: `dis_${place + 1}` }))
