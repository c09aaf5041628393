import type { Numeric } from './api'

/** The way in which market prices reach the service. */
export type FeedType = 'websocket' | 'api' | 'hybrid'

export interface FeedState {
  type?: FeedType
  status?: {
    running?: boolean
    type_label?: string
    uptime_seconds?: Numeric
  }
}

export interface FeedStatistics {
  messages_received?: Numeric
  buffer_size?: Numeric
  buffer_limit?: Numeric
  /** Sent only for a feed that can fall back on another source. */
  fallback_stats?: {
    web_socket_healthy?: boolean
    api_standby?: boolean
    in_fallback?: boolean
    fallback_count?: Numeric
  } | null
}

/** The store of market data and the machine that holds it. */
export interface FeedHub {
  machine_type?: string
  machine_id?: string
  market_open?: boolean
  market_started_today?: boolean
  market_version?: string
  market_version_short?: string
  sync?: { last_upsert_at?: string | null; updated_last_24h?: Numeric }
  derivatives?: {
    total?: Numeric
    active?: Numeric
    expired?: Numeric
    options_count?: Numeric
    indices_count?: Numeric
  }
}

/** An action that a member of staff has taken on the feed. */
export interface FeedActionLog {
  id: Numeric
  /** Such as "force-update". */
  action: string
  /** The instruments that the action was taken on. */
  scope?: string | null
  affected_count?: Numeric
  user_name?: string
  created_at: string
}

export interface FeedManagerStatus {
  status?: FeedState
  statistics?: FeedStatistics
  hub?: FeedHub
  action_logs?: FeedActionLog[]
}

interface WaitingJobs {
  pending?: Numeric | null
  failed?: Numeric | null
}

export interface FeedQueueStatus extends WaitingJobs {
  queues?: { market_feed?: WaitingJobs }
}

export interface FeedQueueStatistics {
  queues?: {
    market_feed?: {
      name?: string
      stats?: { pending?: Numeric | null; failed_total?: Numeric | null }
      workers_active_indicator?: Numeric
      workers_configured?: Numeric
      /** In jobs per minute. */
      throughput_estimate?: Numeric | null
    }
  }
}

/** The feed type that a machine is set to. */
export interface MachineFeedType {
  machine_id: string
  type?: FeedType
  label: string
  description: string
  /** "database" if the type was chosen for this machine. Otherwise it comes from the configuration. */
  source: string
  updated_at?: string | null
}

/** A broker's access token that the feed uses. The service never sends its secret parts. */
export interface FeedAccessToken {
  id: Numeric
  name: string
  provider_uid?: string | null
  is_active: boolean
  is_valid: boolean
  has_token: boolean
  /** The number of calls that are left, and the limit. */
  rate_limit?: { remaining: Numeric; limit: Numeric } | null
  last_updated?: string | null
}

export interface FeedTokenForm {
  name: string
  access_token: string
  api_key: string
  api_secret: string
  provider_uid: string
  is_active: boolean
}

/** The number of records that an action would change. */
export interface FeedActionCount {
  count?: Numeric
  breakdown?: Record<string, Numeric> | null
  /** What the action is expected to need, such as the number of calls to the feed. */
  estimate?: Record<string, Numeric> | null
}
