import type { Numeric } from './api'

/** The connection over which a machine exchanges messages with the hub. */
export interface PeerConnection {
  id?: Numeric
  machine_key?: string
  type?: string
  /** "connected", "reconnecting" or "disconnected". */
  status?: string
  ip_address?: string | null
  messages_sent?: Numeric | null
  messages_received?: Numeric | null
  last_message_at?: string | null
  last_activity_at?: string | null
  connected_at?: string | null
  metadata?: Record<string, unknown> | null
}

export interface ConnectionStats {
  total: Numeric
  connected: Numeric
  disconnected: Numeric
  reconnecting: Numeric
  by_type: Partial<Record<string, Numeric>>
  connected_by_type: Partial<Record<string, Numeric>>
}

export interface ConnectionsAnswer {
  success?: boolean
  connections?: PeerConnection[]
  stats?: Partial<ConnectionStats>
  /** Whether the hub's server for these connections is running. */
  service_healthy?: boolean
}
