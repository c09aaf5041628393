import type { PageMeta } from '../../api'
import type { LogErrorCounts, LogFileEntry, LogLines, ScannedLogError } from '../../logFile'
import type { Data } from '../answers'

/** The result is in `data`, or is the answer itself. */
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

/** After a success, `error` holds the scanned error as it is now. Otherwise it tells why the request failed. */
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

/** Requests about the server's log files, and the errors that scans have found in them. */
export interface AdminLogFileMethods {
  adminLogFilesList: () => Either<{ files?: LogFileEntry[] | null }>
  adminLogFileRead: (body: { file: string; lines: number; offset: number }) => Either<LogLines>
  adminLogFileClear: (body: { file: string }) => Either<Cleared>
  adminLogFilesClearAll: () => Either<Cleared>
  adminLogArchivesClearAll: () => Either<Cleared>
  /** Sends a page of errors with the numbers of all, either as the answer itself or in `data`. */
  adminLogErrorsList: (body: LogErrorArgs) => LogErrorPage | { data: LogErrorPage }
  adminLogErrorsScan: () => Either<{ success?: boolean; message?: string }>
  adminLogErrorAnalyze: (body: { data: { id: number } }) => Either<FindingAnswer>
  adminLogErrorResolve: (body: { data: { id: number } }) => Either<FindingAnswer>
}
