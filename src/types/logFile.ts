/** A log file of the server. */
export interface LogFileEntry {
  path: string
  name: string
  /** Below the folder of the logs. */
  relativePath?: string | null
  /** In bytes. */
  size?: number
  sizeFormatted: string
  totalLines?: number | null
  modifiedFormatted: string
}

/** Some lines of a log file, one after the other. */
export interface LogLines {
  lines?: string[] | null
  /** Lines of the file that come before these. */
  offset?: number
  /** Whether others come after them. */
  hasMore?: boolean
  totalLines?: number | null
}

/** What a scan of the log files has found. */
export interface ScannedLogError {
  id: number
  /** "critical", "error" or "warning", as a rule. */
  severity: string
  error_content: string
  file_name: string
  line_number: number
  context_before?: string | null
  context_after?: string | null
  /** What the assistant makes of it; none until it was asked. */
  ai_review?: string | null
  ai_fix_suggestion?: string | null
  is_resolved: boolean
  created_at: string
}

export type LogErrorCounts = Record<'total' | 'unresolved' | 'critical' | 'error' | 'warning', number>
