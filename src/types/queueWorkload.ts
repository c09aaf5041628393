import type { Numeric } from './api'

/** The number of workers of a program and their memory, as configured (`baseline`) and as in force (`effective`). */
export interface WorkerConfig {
  baseline_instances?: Numeric | null
  effective_instances?: Numeric | null
  baseline_memory_mb?: Numeric | null
  effective_memory_mb?: Numeric | null
  /** The values that replace the configured ones. */
  override?: Record<string, unknown> | null
}

/** A queue of background jobs, and the program whose workers take them. */
export interface QueueRow {
  queue: string
  program_key: string
  program_name: string
  /** The beginning of the names of the program's log files. */
  log_prefix: string
  /** The beginning of the names of the program's processes. */
  supervisor_program?: string
  /** Jobs that wait for a worker. */
  pending: Numeric
  /** Jobs that a worker has taken. */
  reserved: Numeric
  delayed?: Numeric
  total: Numeric
  failed_jobs: Numeric
  configured_worker_instances?: Numeric | null
  worker_config?: WorkerConfig | null
  /** The sums over all processes of the program. */
  process_metrics?: { cpu_percent?: Numeric; memory_mb?: Numeric; process_count?: Numeric } | null
  queue_monitor?: { status?: 'OK' | 'ALERT'; pending?: Numeric; reserved?: Numeric } | null
  /** Whether the workers are running. */
  status?: boolean
  lastChecked?: string
  lastCheckedHuman?: string
}

/** The queues of one machine. */
export interface QueueWorkload {
  machine: string
  /** Whether this is the machine that answered the request. */
  is_current: boolean
  queue_connection: string
  supervisor_ini_path: string
  supervisor_ini_dir_writable?: boolean
  queues: QueueRow[]
  autoscale?: { enabled?: boolean }
}

/** The result of telling the supervisor about a change. */
export interface SupervisorStep {
  ok?: boolean
  message?: string
}

/** The rules by which the number of workers follows the number of waiting jobs. */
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
  /** False if auto-scale is switched off. */
  ran?: boolean
  dry_run?: boolean
  /** One entry for each program that was changed or, in a dry run, would be. */
  changes?: unknown[]
  supervisor?: SupervisorStep
}
