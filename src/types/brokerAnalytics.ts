export type IntegrationPriority = 'high' | 'medium' | 'low' | 'none' | 'not_available'

export interface BrokerAnalyticsProvider {
  id: number
  slug: string
  name: string
  logo_url: string | null
  broker_type: string
  user_count: number
  /** In percent of all users. */
  adoption_percentage: number
  /** In percent of all selections. */
  stake_share_percentage: number
  integration_priority: IntegrationPriority | (string & {})
}

/** The brokers where users say they have accounts. */
export interface BrokerAnalytics {
  total_users: number
  total_selections: number
  providers: BrokerAnalyticsProvider[]
}
