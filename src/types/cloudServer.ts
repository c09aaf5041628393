import type { Numeric } from './api'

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

/** Answers to whether a server was ordered. */
export interface CloudDeployAnswer {
  success?: boolean
  instance?: CloudInstance | null
  message?: string
}

/** What the provider bills for a server, in US dollars. */
export interface ProviderCost {
  expected_monthly_cost?: Numeric | null
  actual_mtd_cost?: Numeric | null
  actual_prev_month_cost?: Numeric | null
  actual_ytd_cost?: Numeric | null
  /** Above 0: more than expected. */
  cost_diff_mtd?: Numeric | null
  cost_diff_mtd_pct?: Numeric | null
  last_fetched_at?: string | null
}

/** What a machine's program last told of its server. */
export interface ServerHealth {
  cpu_percent?: Numeric | null
  memory_used_mb?: Numeric | null
  memory_total_mb?: Numeric | null
  load_1m?: Numeric | null
  load_5m?: Numeric | null
  load_15m?: Numeric | null
  uptime_seconds?: Numeric | null
  /** How many tasks it runs side by side. */
  goroutines?: Numeric | null
  /** Told by trader managers alone. */
  active_bot_count?: Numeric | null
  reported_at?: string | null
}
