import type { Numeric } from './api'

/** A broker, with what a connection to it needs and the facts that the survey about brokers shows. */
export interface BrokerProvider {
  id: number
  slug: string
  name?: string | null
  /** The way to start a session. Without one, the broker can't be connected yet. */
  auth_flow?: string | null
  credential_fields?: string[] | null
  logo_url?: string | null
  /** Whether the user says to have an account at this broker. */
  selected?: boolean
  is_integrated?: boolean | string | null
  broker_type?: string | null
  founded?: Numeric | null
  headquarters?: string | null
  description?: string | null
  api_pricing?: string | null
  api_auth_type?: string | null
  api_rate_limit?: string | null
  api_websocket?: boolean
  api_historical_data?: boolean
  api_market_data?: boolean
  website?: string | null
  api_docs_url?: string | null
}

/** The credentials that were entered. An empty one leaves the stored value as it is. */
export interface BrokerCredentials {
  key: string
  secret: string
  provider_uid: string
  name: string
  session_meta: Record<string, string>
  analytics_token?: string
}

export interface ConnectBrokerResult {
  success?: boolean
  /** Whether the user has to allow the session on the broker's page. */
  requires_redirect?: boolean
  redirect_url?: string | null
  demate_id?: Numeric | null
  /** Whether the account is saved but still waits for the machine that will place its orders. */
  provisioning?: boolean
  error?: string | null
  message?: string
}
