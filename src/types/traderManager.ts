import type { Numeric } from './api'
import type { CloudInstance, ServerHealth } from './cloudServer'

/** The kinds of records that can be assigned to a trader manager. */
export type AllocatableType = 'bot' | 'user' | 'plan' | 'demate_account'

export interface TraderManagerAllocation {
  id: number
  /** An `AllocatableType`, or a kind that the client doesn't know yet. */
  allocatable_type: string
  allocatable_id: number
  entity_name?: string | null
  priority?: Numeric | null
}

export interface AllocationEntry {
  type: AllocatableType
  id: number
  priority: number
}

/** A machine on which bots trade. */
export interface TraderManager {
  id: number
  name: string
  static_ip?: string | null
  domain?: string | null
  /** Machines with a higher priority are given bots first. */
  priority?: Numeric | null
  deployment_type?: string | null
  last_seen_at?: string | null
  /** Sent only in answers about a single machine. */
  is_online?: boolean
  config?: { health?: ServerHealth | null } | null
  /** Missing if the machine was set up by hand. */
  cloud_instance?: CloudInstance | null
  allocations?: TraderManagerAllocation[] | null
}

export interface TraderManagerSettings {
  name: string
  static_ip: string
  domain: string
  priority: number
}
