/** A log file of the server. */
export interface LogFileEntry {
  path: string
  name: string
  /** The path below the folder of the log files. */
  relativePath?: string | null
  /** In bytes. */
  size?: number
  sizeFormatted: string
  totalLines?: number | null
  modifiedFormatted: string
}

/** A run of successive lines from a log file. */
export interface LogLines {
  lines?: string[] | null
  /** The number of lines in the file before these. */
  offset?: number
  /** Whether the file has more lines after these. */
  hasMore?: boolean
  totalLines?: number | null
}

/** An error that a scan of the log files has found. */
export interface ScannedLogError {
  id: number
  /** Usually "critical", "error" or "warning". */
  severity: string
  error_content: string
  file_name: string
  line_number: number
  context_before?: string | null
  context_after?: string | null
  /** The assistant's opinion of the error, once it has been asked for. */
  ai_review?: string | null
  ai_fix_suggestion?: string | null
  is_resolved: boolean
  created_at: string
}

export type LogErrorCounts = Record<'total' | 'unresolved' | 'critical' | 'error' | 'warning', number>
