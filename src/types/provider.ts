/**
 * The settings of a payment provider, by the service's own keys, and the address that receives its webhooks. Secrets
 * come as masks only, under their key followed by "_masked".
 */
export type ProviderConfig = Record<string, unknown>

export type ProviderSecret = 'api_key' | 'webhook_secret'

/** How things stand at Zelvo, as a test of the connection finds them. */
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

/** Who receives the payments that users make by a plain UPI transfer. */
export interface UpiPayeeConfig {
  enabled: boolean
  upi_id: string
  payee_name: string
  note: string
}
