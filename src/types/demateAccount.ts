/** A broker account that a user has connected. Its stored secrets are never shown. */
export interface DematAccount {
  id: number
  name: string
  /** The broker's slug, or "unknown". `broker` is an older name for it. */
  demate_provider_key?: string | null
  broker?: string | null
  demate_provider_name?: string | null
  demate_provider_logo?: string | null
  /** The user's id at the broker. */
  demate_provider_id?: string | number | null
  /**
   * The id of the user's application at the broker. If this or the token below has only digits, it may come as a
   * number.
   */
  key?: string | number | null
  /** The token of the broker's session. The client only looks whether there is one. */
  accessToken?: string | null
  analyticsToken?: string | number | null
  /** Whether this is a paper-trading account, which stands in for one at a broker. */
  is_mock?: boolean
  /** The page on which the user allows the service to trade. */
  validateUrl?: string | null
  can_validate?: boolean
}

/** The values that a user has to enter in an application at the broker. */
export interface SetupPreview {
  redirectUrl: string | null
  broker: string
  hasAccount: boolean
  /** The addresses from which the user's orders are sent, the primary one first. */
  orderManagerIps: string[]
  hasOrderManager: boolean
}
