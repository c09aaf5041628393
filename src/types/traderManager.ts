import type { Numeric } from './api'
import type { CloudInstance, ServerHealth } from './cloudServer'

/** What can be assigned to a trader manager. */
export type AllocatableType = 'bot' | 'user' | 'plan' | 'demate_account'

export interface TraderManagerAllocation {
  id: number
  /** An `AllocatableType`, or one that is yet unknown here. */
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

/** A machine that lets bots trade. */
export interface TraderManager {
  id: number
  name: string
  static_ip?: string | null
  domain?: string | null
  /** The higher, the sooner it is given bots. */
  priority?: Numeric | null
  deployment_type?: string | null
  last_seen_at?: string | null
  /** Told in answers about one machine alone. */
  is_online?: boolean
  config?: { health?: ServerHealth | null } | null
  /** None when somebody set the machine up by hand. */
  cloud_instance?: CloudInstance | null
  allocations?: TraderManagerAllocation[] | null
}

export interface TraderManagerSettings {
  name: string
  static_ip: string
  domain: string
  priority: number
}
