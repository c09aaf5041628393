import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { accepted, logFailure, messageOf } from '@/shared/failures'
import { newestOnly } from '@/shared/sessionGuard'
import { isRecord } from '@/shared/storedJson'
import type { AdminReportFilters, ReportFilters, ReportPayload } from '@/types/report'
import { holdsUserData } from './userData'

type QueryValue = string | number | boolean | string[] | null | undefined
type Query = Record<string, QueryValue>

const noFilters = (): ReportFilters => ({ botId: null, dateFor: null })

const onlyWhere = (query: Query, isSent: (value: QueryValue) => boolean): Query =>
  Object.fromEntries(Object.entries(query).filter(([, value]) => isSent(value)))

const isGiven = (value: QueryValue) => value !== null && value !== undefined && value !== ''

interface Wanted {
  path: string
  /** What the notices call the report when a failure has no message. */
  kind: string
  label: string
  query?: Query
}

export const useReportStore = defineStore('reportStore', () => {
  const reports = shallowRef<unknown[]>([])
  /** The last answer of each report; those for staff stand under "admin_" and the report's key. */
  const reportData = shallowRef<Record<string, unknown>>({})
  const loading = ref(false)
  const error = ref<string | null>(null)
  const filters = ref<ReportFilters | AdminReportFilters>(noFilters())

  /** One for each place in `reportData`. */
  const newest: Record<string, ReturnType<typeof newestOnly>> = {}

  async function request<Answer>({ path, kind, label, query }: Wanted): Promise<Answer> {
    loading.value = true
    error.value = null
    try {
      const answer = await http.get<Answer>(serviceAddress(`/api/v1/${path}`), { params: query })
      return accepted(answer.data)
    } catch (failure) {
      error.value = messageOf(failure, `Failed to fetch ${kind}`)
      logFailure(failure, label)
      throw failure
    } finally {
      loading.value = false
    }
  }

  async function fetchInto<Payload>(place: string, wanted: Wanted, asked: ReportFilters | AdminReportFilters) {
    const isNewest = (newest[place] ??= newestOnly())()
    const answer = await request<Payload>(wanted)
    const payload = place === 'user-statistics' ? enrichReportDataWithPerformanceStats(answer) : answer
    if (isNewest()) {
      reportData.value = { ...reportData.value, [place]: payload }
      filters.value = { ...asked }
    }
    return payload
  }

  function fetchReportData<Payload = ReportPayload>(
    key: string,
    asked: ReportFilters = noFilters(),
    extra: Query = {},
  ): Promise<Payload> {
    const query = {
      ...onlyWhere({ botId: asked.botId, dateFor: asked.dateFor }, Boolean),
      ...onlyWhere(extra, isGiven),
    }
    const label = `Error fetching report data for ${key}:`
    return fetchInto<Payload>(key, { path: `reports/${key}`, kind: 'report data', label, query }, asked)
  }

  function fetchAdminReportData<Payload = ReportPayload>(
    key: string,
    asked: AdminReportFilters = {},
  ): Promise<Payload> {
    const { botId, dateFor, userId, tradeDateFrom, tradeDateTo, derivativesId, botTypes, isLive } = asked
    const query = onlyWhere(
      {
        botId,
        dateFor,
        userId,
        tradeDateFrom,
        tradeDateTo,
        derivativesId,
        botTypes: botTypes?.length ? botTypes : null,
        isLive: isLive ? '1' : null,
      },
      Boolean,
    )
    const label = `Error fetching admin report data for ${key}:`
    return fetchInto<Payload>(
      `admin_${key}`,
      { path: `admin/reports/${key}`, kind: 'admin report data', label, query },
      asked,
    )
  }

  async function fetchReports(): Promise<void> {
    const isNewest = (newest[''] ??= newestOnly())()
    const wanted = { path: 'reports', kind: 'reports', label: 'Error fetching reports:' }
    const answer = await request<{ reports?: unknown[] } | null>(wanted)
    if (isNewest()) reports.value = answer?.reports ?? []
  }

  holdsUserData(
    () => {
      reports.value = []
      reportData.value = {}
      loading.value = false
      error.value = null
      filters.value = noFilters()
    },
    { outlivesSignOut: true },
  )

  return {
    reports,
    reportData,
    loading,
    error,
    filters,
    fetchReportData,
    fetchAdminReportData,
    fetchReports,
    enrichReportDataWithPerformanceStats,
  }
})

/** Adds win ratio and average profit to the daily rows of the user statistics, live and paper. */
function enrichReportDataWithPerformanceStats<Payload>(payload: Payload): Payload {
  if (!isRecord(payload) || !(payload.live || payload.paper)) return payload
  const enriched = { ...payload }
  for (const section of ['live', 'paper'] as const) {
    const figures = payload[section]
    if (!isRecord(figures) || !Array.isArray(figures.dailyPnlReport)) continue
    Object.assign(enriched, { [section]: { ...figures, dailyPnlReport: figures.dailyPnlReport.map(withRatios) } })
  }
  return enriched
}

function withRatios(row: unknown): unknown {
  if (!isRecord(row)) return row
  const figure = (name: string) => Number(row[name]) || 0
  const trades = figure('totalTrades')
  const perTrade = (sum: number, decimals: number) => (trades ? rounded(sum / trades, decimals) : 0)
  return {
    ...row,
    winRatio: perTrade(figure('profitableTrades') * 100, 1),
    avgProfit: perTrade(figure('totalPnl'), 2),
  }
}

function rounded(value: number, decimals: number): number {
  const factor = 10 ** decimals
  return Math.round(value * factor) / factor
}
