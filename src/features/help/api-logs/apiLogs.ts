import { http } from '@/app/http'
import { serviceAddress } from '@/app/config'
import { accepted } from '@/shared/failures'
import type { ListQuery } from '@/shared/useList'
import type { ApiLog, ApiLogDetail, ApiLogEvent, ApiLogMeta } from '@/types/apiLog'
import type { Data } from '@/types/remote/answers'

/** By the names that the request has for them. */
export interface ApiLogFilters {
  market_version?: string
  date_from?: string
  date_to?: string
  withEventsOnly?: boolean
}

const address = (path = '') => serviceAddress(`/api/v1/api-logs${path}`)

export async function fetchApiLogs({ page, perPage, filters }: ListQuery<ApiLogFilters>) {
  const { data } = await http.get<Data<ApiLog[]> & { meta?: ApiLogMeta }>(address(), {
    params: { page, per_page: perPage, ...filters },
  })
  return accepted(data)
}

export async function fetchApiLog(version: string, withEventsOnly: boolean): Promise<ApiLogDetail | null> {
  const { data } = await http.get<ApiLogDetail | null>(address(`/by-market-version/${encodeURIComponent(version)}`), {
    params: { withData: true, withBotLogs: true, withEventsOnly },
  })
  return accepted(data)
}

/** From a minute on, seconds are whole. */
export function runTime(seconds: number | null | undefined): string {
  if (seconds === null || seconds === undefined) return 'N/A'
  if (seconds < 60) return `${seconds.toFixed(2)}s`
  const whole = Math.round(seconds)
  return `${Math.floor(whole / 60)}m ${whole % 60}s`
}

/** What the event's instrument is called. */
export function instrumentOf({ data }: ApiLogEvent): string | undefined {
  const { derivative_name, derivative_name_short, script } = data ?? {}
  const names = [derivative_name, derivative_name_short, script?.split('|')[0]].map((name) => name?.trim())
  return names.find(Boolean) ?? (script || undefined)
}
