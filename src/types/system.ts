export interface AppStatus {
  isFakeMarket?: boolean
  fakeTime?: string | null
  serverTime?: string | null
}

/** The service's release. */
export interface VersionInfo {
  version?: string
  dateFormatted?: string
}

/** The client's own settings, kept on the device. */
export interface AppSettings {
  autoRefreshEnabled: boolean
  /** Seconds. */
  autoRefreshInterval: number
  forcedApiUrl: string | null
}

export type FeatureFlag =
  | 'ai_helper'
  | 'support_chat'
  | 'user_ai_helper'
  | 'user_ai_helper_only_admin_access'
  | 'live_trading'
  | 'allow_trading'
  | 'allow_signin'
  | 'allow_signup_email'
  | 'allow_signup_google'
  | 'allow_signup_telegram'
  | 'allow_telegram'
  | 'allow_email'
  | 'allow_discord'
  | 'allow_subscription_purchase'
  | 'allow_subscription_cancel'

export type FeatureFlags = Record<FeatureFlag, boolean>

/** One opened screen, sent in batches. */
export interface ActivityRecord {
  type: string
  path: string
  data: Record<string, unknown> | null
  occurred_at: string
  session_id: string
}

export interface FrontendErrorReport {
  message: string
  url: string
  stack?: string
  user_agent?: string
}

/** A report as the service keeps it: the same error counts up. */
export interface StoredErrorReport extends FrontendErrorReport {
  id: number
  count?: number
  user?: { name?: string | null; email?: string | null } | null
  last_seen_at?: string | null
  created_at?: string | null
}
