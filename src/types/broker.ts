import type { Numeric } from './api'

/** A broker as the service lists it: what a connection needs, and what the survey tells of it. */
export interface BrokerProvider {
  id: number
  slug: string
  name?: string | null
  /** How a session is made. Without one the broker can't be connected yet. */
  auth_flow?: string | null
  credential_fields?: string[] | null
  logo_url?: string | null
  /** The user has an account there, says the user. */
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

/** What was entered; a blank value leaves the stored one in place. */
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
  /** The user has to allow the session on the broker's page. */
  requires_redirect?: boolean
  redirect_url?: string | null
  demate_id?: Numeric | null
  /** The account is saved, but the machine that places its orders is still being made. */
  provisioning?: boolean
  error?: string | null
  message?: string
}
