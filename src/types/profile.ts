import type { Numeric } from './api'

/** The code and links with which a user invites others. */
export interface ReferralInfo {
  /** Missing or empty if the user has none. A code of digits may come as a number. */
  referCode?: string | number
  webReferralLink?: string
  telegramReferralLink?: string
}

/** A device on which the user is signed in. Each has a token of its own. */
export interface SessionToken {
  id: Numeric
  /** "mobile", "telegram" or "web". Any other text counts as "web". */
  device_type: string
  device_name?: string | null
  name: string
  is_current_device: boolean
  ip_address?: string | null
  /** Missing if the token was never used. */
  last_used_at?: string | null
  created_at: string
}

export type SettingsGroup = Record<string, unknown>

/** A user's preferences as the service stores them. There may be more than the client knows. */
export interface StoredSettings {
  global?: SettingsGroup | null
  view?: SettingsGroup | null
}
