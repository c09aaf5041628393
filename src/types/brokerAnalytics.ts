export type IntegrationPriority = 'high' | 'medium' | 'low' | 'none' | 'not_available'

export interface BrokerAnalyticsProvider {
  id: number
  slug: string
  name: string
  logo_url: string | null
  broker_type: string
  user_count: number
  /** Percent of all users. */
  adoption_percentage: number
  /** Percent of all selections. */
  stake_share_percentage: number
  integration_priority: IntegrationPriority | (string & {})
}

/** Which brokers people say they use. */
export interface BrokerAnalytics {
  total_users: number
  total_selections: number
  providers: BrokerAnalyticsProvider[]
}
