/** A server that the service rents for a machine of its own. */
export interface CloudInstance {
  id: number
  name?: string
  provider?: string
  region?: string
  size?: string
  /** "running" and "failed" end a deployment; anything else is on the way. */
  status?: string
  ip_address?: string | null
  provisioned_at?: string | null
}

/** Who rents out servers. Regions and sizes are labels by their codes, in the order in which they are offered. */
export interface CloudProvider {
  id: string
  name: string
  regions?: Record<string, string> | null
  sizes?: Record<string, string> | null
  defaults?: { region?: string; plan?: string } | null
}

/** A machine through which the orders of one broker account leave, always from the same address. */
export interface OrderManager {
  id: number
  name: string
  is_online?: boolean
  /** None when somebody set the machine up by hand. */
  cloud_instance?: CloudInstance | null
  static_ip?: string | null
  demate_provider_name?: string | null
  demate_account_name?: string | null
  last_seen_at?: string | null
}

/** Answers to whether a server was ordered. */
export interface CloudDeployAnswer {
  success?: boolean
  instance?: CloudInstance | null
  message?: string
}
