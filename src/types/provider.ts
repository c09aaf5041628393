/**
 * The settings of a payment provider, under the names that the service uses, and the address for its webhooks. A secret
 * comes only in masked form, under its name with "_masked" at the end.
 */
export type ProviderConfig = Record<string, unknown>

export type ProviderSecret = 'api_key' | 'webhook_secret'

/** The result of a connection test with the payment provider Zelvo. */
export interface ZelvoStatus {
  ready?: boolean
  reason?: string | null
  planCode?: string | null
  pendingParse?: number | null
  lastCreditAt?: string | null
  medianCaptureSeconds?: number | null
  liveApiKeys?: number | null
  webhookEndpoints?: number | null
}

/** The payee of the payments that users make in a UPI app. */
export interface UpiPayeeConfig {
  enabled: boolean
  upi_id: string
  payee_name: string
  note: string
}
