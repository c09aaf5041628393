import type { Numeric } from './api'

/** A payment as the provider Creem reports it. Amounts are in hundredths of the currency's unit. */
export interface CreemTransaction {
  id: string
  created_at?: string | number | null
  customer?: string | null
  description?: string | null
  /** "invoice" for a subscription's invoice, anything else for a one-off payment. */
  type?: string | null
  /** Where this is missing, `amount` counts. */
  amount_paid?: Numeric | null
  amount?: Numeric | null
  /** A currency code in upper or lower case. Without one, amounts are in US dollars. */
  currency?: string | null
  tax_amount?: Numeric | null
  refunded_amount?: Numeric | null
  status?: string | null
}

export interface CreemTransactionList {
  items?: CreemTransaction[] | null
  pagination?: { total_pages?: Numeric | null } | null
  /** Why the service could not fetch the payments, or not all of them. */
  error?: string | null
}
