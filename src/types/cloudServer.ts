import type { Numeric } from './api'

/** A rented server on which one of the service's machines runs. */
export interface CloudInstance {
  id: number
  name?: string
  provider?: string
  region?: string
  size?: string
  /** "running" or "failed" once the deployment is over, anything else before. */
  status?: string
  ip_address?: string | null
  provisioned_at?: string | null
}

/**
 * A provider that rents out servers. Labels of regions and sizes are listed by their codes, in the order to show them.
 */
export interface CloudProvider {
  id: string
  name: string
  regions?: Record<string, string> | null
  sizes?: Record<string, string> | null
  defaults?: { region?: string; plan?: string } | null
}

/** The answer to ordering a server. */
export interface CloudDeployAnswer {
  success?: boolean
  instance?: CloudInstance | null
  message?: string
}

/** The costs of a server at its provider, in US dollars. */
export interface ProviderCost {
  expected_monthly_cost?: Numeric | null
  actual_mtd_cost?: Numeric | null
  actual_prev_month_cost?: Numeric | null
  actual_ytd_cost?: Numeric | null
  /** Above 0 when the server costs more than expected. */
  cost_diff_mtd?: Numeric | null
  cost_diff_mtd_pct?: Numeric | null
  last_fetched_at?: string | null
}

/** The last report of a machine's program about its server. */
export interface ServerHealth {
  cpu_percent?: Numeric | null
  memory_used_mb?: Numeric | null
  memory_total_mb?: Numeric | null
  load_1m?: Numeric | null
  load_5m?: Numeric | null
  load_15m?: Numeric | null
  uptime_seconds?: Numeric | null
  /** The number of tasks that the program runs side by side. */
  goroutines?: Numeric | null
  /** Only trader managers report this. */
  active_bot_count?: Numeric | null
  reported_at?: string | null
}
