import type { Numeric } from './api'

/** The trading hours, during which programs can't be started or stopped. */
export interface MarketHoursWindow {
  blocked: boolean
  label: string
  start: string
  end: string
  timezone: string
}

export interface SupervisorProgram {
  name: string
  queue?: string | null
  /** Such as "RUNNING". */
  state: string
  running: Numeric
  total: Numeric
  uptime?: string | null
  can_start: boolean
  can_stop: boolean
  can_force_stop: boolean
}

/** An action that somebody has taken, or tried to take, on a program. */
export interface SupervisorAction {
  id: Numeric
  program: string
  action: string
  status: string
  force: boolean
  user: string
  reason?: string | null
  created_at: string
}

export interface SupervisorStatus {
  machine: string
  /** Whether the supervisor can be reached. */
  available: boolean
  error?: string
  market_window: MarketHoursWindow
  programs: SupervisorProgram[]
  recent_actions: SupervisorAction[]
}

/** One process of a program. */
export interface SupervisorProcess {
  name?: string
  status: string
  pid?: Numeric | null
  uptime?: string | null
}
