export interface AppStatus {
  isFakeMarket?: boolean
  fakeTime?: string | null
  serverTime?: string | null
}

/** The installed release of the service. */
export interface VersionInfo {
  version?: string
  dateFormatted?: string
}

/** Settings of the client that are stored on the device. */
export interface AppSettings {
  autoRefreshEnabled: boolean
  /** In seconds. */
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

/** A record of a screen that was opened. Records are sent in batches. */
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

/** An error report as the service stores it. If the same error occurs again, only its `count` rises. */
export interface StoredErrorReport extends FrontendErrorReport {
  id: number
  count?: number
  user?: { name?: string | null; email?: string | null } | null
  last_seen_at?: string | null
  created_at?: string | null
}
