import { pathCall } from '@/app/pathCall'
import type { ListQuery } from '@/shared/loads/useList'
import type { ApiLogEvent } from '@/types/apiLog'
import type { ApiLogQuery } from '@/types/remote/paths/logs'

export type ApiLogFilters = Omit<ApiLogQuery, 'page' | 'per_page'>

export const fetchApiLogs = ({ page, perPage, filters }: ListQuery<ApiLogFilters>) =>
  pathCall('GET /api-logs', { query: { page, per_page: perPage, ...filters } })

export const fetchApiLog = (version: string, withEventsOnly: boolean) =>
  pathCall('GET /api-logs/by-market-version/:version', {
    at: { version },
    query: { withData: true, withBotLogs: true, withEventsOnly },
  })

/** Writes how long a run took. From a minute on, seconds are whole. */
export function runTime(seconds: number | null | undefined): string {
  if (seconds === null || seconds === undefined) return 'N/A'
  if (seconds < 60) return `${seconds.toFixed(2)}s`
  const whole = Math.round(seconds)
  return `${Math.floor(whole / 60)}m ${whole % 60}s`
}

/** Returns the name of the event's instrument. */
export function instrumentOf({ data }: ApiLogEvent): string | undefined {
  const { derivative_name, derivative_name_short, script } = data ?? {}
  const names = [derivative_name, derivative_name_short, script?.split('|')[0]].map((name) => name?.trim())
  return names.find(Boolean) ?? (script || undefined)
}
