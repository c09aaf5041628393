type RunCounts = Record<'total' | 'completed' | 'failed' | 'pending' | 'running', number>

export interface ScheduleStats {
  total_definitions?: number
  active_definitions?: number
  /** Only runs of today. */
  today?: Partial<RunCounts> | null
}

export interface ScheduleRunLog {
  id: number | string
  status: string
  started_at?: string | null
  duration_ms?: number | null
  error_message?: string | null
  output?: string | null
}

/** A task that the server runs by itself, with its schedule. */
export interface ScheduleDefinition {
  id: number
  /** "command", "job" or "closure". */
  type: string
  command: string
  description?: string | null
  cron_expression: string
  last_run_status?: string | null
  last_run_at?: string | null
  next_run_at?: string | null
  today_run_logs?: ScheduleRunLog[] | null
}
