/** A broker account that a user has connected. Its stored secrets never reach a screen. */
export interface DematAccount {
  id: number
  name: string
  /** The broker's slug, or "unknown". `broker` is an older name for it. */
  demate_provider_key?: string | null
  broker?: string | null
  demate_provider_name?: string | null
  demate_provider_logo?: string | null
  /** What the broker calls the user. */
  demate_provider_id?: string | number | null
  /** Names the user's application at the broker. Like the token below, one of digits alone may come as a number. */
  key?: string | number | null
  /** The broker's session; only whether there is one matters here. */
  accessToken?: string | null
  analyticsToken?: string | number | null
  /** A paper-trading account that stands in for one at a broker. */
  is_mock?: boolean
  /** Where the user lets the service trade. */
  validateUrl?: string | null
  can_validate?: boolean
}

/** What a user has to enter in the application at the broker. */
export interface SetupPreview {
  redirectUrl: string | null
  broker: string
  hasAccount: boolean
  /** Where the user's orders come from; the first is the primary one. */
  orderManagerIps: string[]
  hasOrderManager: boolean
}
