import type { Numeric } from './api'
import type { CloudInstance, ProviderCost, ServerHealth } from './cloudServer'

/** The settings with which the service reaches the machine. */
export interface OrderManagerConfig {
  port?: Numeric | null
  protocol?: string | null
  path?: string | null
  health_path?: string | null
  auth_token?: string | null
  health?: ServerHealth | null
}

/** A machine that sends the orders of one broker account, always from the same address. */
export interface OrderManager {
  id: number
  name: string
  is_online?: boolean
  static_ip?: string | null
  domain?: string | null
  deployment_type?: string | null
  config?: OrderManagerConfig | null
  demate_provider_model_id?: number | null
  /** Missing while the machine has no broker account yet. */
  demate_accounts_model_id?: number | null
  demate_provider?: { name?: string | null } | null
  demate_account?: { name?: string | null; user?: { name?: string | null; email?: string | null } | null } | null
  demate_provider_name?: string | null
  demate_account_name?: string | null
  last_seen_at?: string | null
  /** Missing if the machine was set up by hand. */
  cloud_instance?: CloudInstance | null
  latest_cost?: ProviderCost | null
}

/** The settings of a machine that staff have set up by hand. Empty ones are not sent. */
export interface OrderManagerSettings {
  name: string
  static_ip: string
  deployment_type: string
  domain?: string
  config: Omit<OrderManagerConfig, 'health'>
  demate_provider_model_id?: number
  /** Null takes the present account away from the machine. */
  demate_accounts_model_id?: number | null
}

/** The result of asking a machine whether it is running. */
export interface HealthCheck {
  success?: boolean
  latency_ms?: Numeric | null
  status_code?: Numeric | null
  error?: string | null
}

/** A broker account with its owner, for a choice among the accounts of all users. */
export interface DematAccountChoice {
  id: number
  name?: string | null
  user_name?: string | null
  user_email?: string | null
  provider_name?: string | null
}
