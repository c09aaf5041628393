import type { Numeric } from './api'

/** How many workers a program has and how much each may use: as configured, and in force. */
export interface WorkerConfig {
  baseline_instances?: Numeric | null
  effective_instances?: Numeric | null
  baseline_memory_mb?: Numeric | null
  effective_memory_mb?: Numeric | null
  /** What stands in place of the configuration. */
  override?: Record<string, unknown> | null
}

/** A queue of background jobs and the program that works it. */
export interface QueueRow {
  queue: string
  program_key: string
  program_name: string
  /** Finds the program's log files. */
  log_prefix: string
  /** The names of its processes begin with it. */
  supervisor_program?: string
  /** Jobs that wait. */
  pending: Numeric
  /** Jobs that a worker has taken. */
  reserved: Numeric
  delayed?: Numeric
  total: Numeric
  failed_jobs: Numeric
  configured_worker_instances?: Numeric | null
  worker_config?: WorkerConfig | null
  /** Of all its processes together. */
  process_metrics?: { cpu_percent?: Numeric; memory_mb?: Numeric; process_count?: Numeric } | null
  queue_monitor?: { status?: 'OK' | 'ALERT'; pending?: Numeric; reserved?: Numeric } | null
  /** Whether its workers are up. */
  status?: boolean
  lastChecked?: string
  lastCheckedHuman?: string
}

/** The queues of one machine. */
export interface QueueWorkload {
  machine: string
  /** Whether it is the machine that answers. */
  is_current: boolean
  queue_connection: string
  supervisor_ini_path: string
  supervisor_ini_dir_writable?: boolean
  queues: QueueRow[]
  autoscale?: { enabled?: boolean }
}

/** What became of telling the supervisor about a change. */
export interface SupervisorStep {
  ok?: boolean
  message?: string
}

/** How the number of workers follows the jobs that wait. */
export interface AutoScaleConfig {
  enabled: boolean
  apply_supervisor: boolean
  cooldown_seconds: number
  pending_per_worker_target: number
  max_instances_cap: number
  scale_memory: boolean
  memory_step_mb: number
  memory_max_mb: number
}

export interface AutoScaleRunResult {
  /** False while auto-scale is off. */
  ran?: boolean
  dry_run?: boolean
  /** One for each program that was changed, or would be. */
  changes?: unknown[]
  supervisor?: SupervisorStep
}
