import type { PageMeta } from '../../api'
import type { LogErrorCounts, LogFileEntry, LogLines, ScannedLogError } from '../../logFile'
import type { Data } from '../answers'

/** The result stands in `data`, or is the answer itself. */
type Either<Result> = Result & Data<Result>

interface Cleared {
  success?: boolean
  clearedCount?: number
  error?: string
}

export interface LogErrorPage {
  data?: ScannedLogError[] | null
  meta?: Partial<PageMeta> | null
  counts?: Partial<LogErrorCounts> | null
}

/** On success `error` holds the finding as it is now, otherwise the reason. */
export interface FindingAnswer {
  success?: boolean
  error?: ScannedLogError | string | null
}

interface LogErrorArgs {
  severity: string | null
  resolved: string | null
  search: string | null
  page: number
  per_page: number
}

/** The server's log files, and what scans of them have found. */
export interface AdminLogFileMethods {
  adminLogFilesList: () => Either<{ files?: LogFileEntry[] | null }>
  adminLogFileRead: (body: { file: string; lines: number; offset: number }) => Either<LogLines>
  adminLogFileClear: (body: { file: string }) => Either<Cleared>
  adminLogFilesClearAll: () => Either<Cleared>
  adminLogArchivesClearAll: () => Either<Cleared>
  /** A page of findings with all counts, or the same under `data`. */
  adminLogErrorsList: (body: LogErrorArgs) => LogErrorPage | { data: LogErrorPage }
  adminLogErrorsScan: () => Either<{ success?: boolean; message?: string }>
  adminLogErrorAnalyze: (body: { data: { id: number } }) => Either<FindingAnswer>
  adminLogErrorResolve: (body: { data: { id: number } }) => Either<FindingAnswer>
}
