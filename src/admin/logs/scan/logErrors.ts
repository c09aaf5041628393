import { remoteCall } from '@/app/remoteCall'
import { isRecord, recordsOf } from '@/shared/answers/rows'
import { toDate } from '@/shared/formats/times'
import type { ListQuery } from '@/shared/loads/useList'
import type { LogErrorCounts, ScannedLogError } from '@/types/logFile'
import type { FindingAnswer, LogErrorPage } from '@/types/remote/admin/logFiles'
import { doneOf } from '../answers'

export const placeOf = ({ file_name, line_number }: ScannedLogError) =>
  [file_name, line_number].filter(Boolean).join(':')

export const foundAt = ({ created_at }: ScannedLogError) => toDate(created_at)?.toLocaleString() ?? created_at

export const noCounts: LogErrorCounts = { total: 0, unresolved: 0, critical: 0, error: 0, warning: 0 }

export interface LogErrorFilters {
  severity: string
  /** "true" or "false". */
  resolved: string
  search: string
}

/** Whether the page of findings stands in the answer's `data`. Otherwise the answer itself is the page. */
const isNested = (answer: LogErrorPage | { data: LogErrorPage }): answer is { data: LogErrorPage } =>
  isRecord(answer.data)

export async function fetchErrors({ filters, page, perPage }: ListQuery<LogErrorFilters>) {
  const { severity = null, resolved = null, search = null } = filters
  const asked = { severity, resolved, search, page, per_page: perPage }
  const answer = await remoteCall('admin', 'adminLogErrorsList', asked)
  const { data, meta, counts } = isNested(answer) ? answer.data : answer
  return { data: recordsOf(data), meta: { total: 0, ...meta }, counts }
}

/** A scan reads all logs, and an analysis waits for a language model. */
const PATIENCE = { timeout: 10 * 60_000 }

export const scanLogs = async () => doneOf(await remoteCall('admin', 'adminLogErrorsScan', {}, PATIENCE))

/** The finding as it is after the step, where the answer tells it. */
const changed = ({ error }: FindingAnswer) => (typeof error === 'object' ? (error ?? undefined) : undefined)

export const analyse = async ({ id }: ScannedLogError) => ({
  finding: changed(doneOf(await remoteCall('admin', 'adminLogErrorAnalyze', { data: { id } }, PATIENCE))),
})

export const resolve = async ({ id }: ScannedLogError) => ({
  finding: changed(doneOf(await remoteCall('admin', 'adminLogErrorResolve', { data: { id } }))),
})
