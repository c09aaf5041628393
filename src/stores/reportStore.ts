import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { pathCall } from '@/app/pathCall'
import { logFailure, messageOf } from '@/shared/answers/failures'
import { isRecord, recordsOf } from '@/shared/answers/rows'
import { newestOnly } from '@/shared/loads/sessionGuard'
import type { ReportQuery } from '@/types/remote/paths/reports'
import type { AdminReportFilters, ReportFilters, ReportKey, Reports } from '@/types/report'
import { holdsUserData } from './userData'

const noFilters = (): ReportFilters => ({ botId: null, dateFor: null })

const onlyWhere = (query: ReportQuery, isSent: (value: unknown) => boolean): ReportQuery =>
  Object.fromEntries(Object.entries(query).filter(([, value]) => isSent(value)))

const isGiven = (value: unknown) => value !== null && value !== undefined && value !== ''

export const useReportStore = defineStore('reportStore', () => {
  const reports = shallowRef<unknown[]>([])
  /** The last answer of each report, by the report's key. Those for staff have "admin_" before the key. */
  const reportData = shallowRef<Record<string, unknown>>({})
  const loading = ref(false)
  const error = ref<string | null>(null)
  const filters = ref<ReportFilters | AdminReportFilters>(noFilters())

  /** The guard of the newest request for each place in `reportData`. The list of reports has the empty place. */
  const newest: Record<string, ReturnType<typeof newestOnly>> = {}

  /** Begins a request. The returned function tells whether no newer one has begun for this place. */
  function begin(place: string): () => boolean {
    newest[place] ??= newestOnly()
    return newest[place]()
  }

  /** Sends a request and records its progress. `kind` names the data in the notice of a failure without a message. */
  async function request<Answer>(ask: () => Promise<Answer>, kind: string, label: string): Promise<Answer> {
    loading.value = true
    error.value = null
    try {
      return await ask()
    } catch (failure) {
      error.value = messageOf(failure, `Failed to fetch ${kind}`)
      logFailure(failure, label)
      throw failure
    } finally {
      loading.value = false
    }
  }

  async function fetchInto(
    place: string,
    asked: ReportFilters | AdminReportFilters,
    ask: () => Promise<Reports[ReportKey]>,
  ) {
    const isNewest = begin(place)
    const answer = await ask()
    const payload = place === 'user-statistics' ? enrichReportDataWithPerformanceStats(answer) : answer
    if (isNewest()) {
      reportData.value = { ...reportData.value, [place]: payload }
      filters.value = { ...asked }
    }
    return payload
  }

  function fetchReportData<Key extends ReportKey>(
    key: Key,
    asked?: ReportFilters,
    extra?: ReportQuery,
  ): Promise<Reports[Key]>
  function fetchReportData(key: ReportKey, asked = noFilters(), extra: ReportQuery = {}): Promise<object> {
    const query = {
      ...onlyWhere({ botId: asked.botId, dateFor: asked.dateFor }, Boolean),
      ...onlyWhere(extra, isGiven),
    }
    const ask = () => pathCall('GET /reports/:key', { at: { key }, query })
    return fetchInto(key, asked, () => request(ask, 'report data', `Error fetching report data for ${key}:`))
  }

  function fetchAdminReportData<Key extends ReportKey>(key: Key, asked?: AdminReportFilters): Promise<Reports[Key]>
  function fetchAdminReportData(key: ReportKey, asked: AdminReportFilters = {}): Promise<object> {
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
    const ask = () => pathCall('GET /admin/reports/:key', { at: { key }, query })
    const label = `Error fetching admin report data for ${key}:`
    return fetchInto(`admin_${key}`, asked, () => request(ask, 'admin report data', label))
  }

  async function fetchReports(): Promise<void> {
    const isNewest = begin('')
    const answer = await request(() => pathCall('GET /reports'), 'reports', 'Error fetching reports:')
    if (isNewest()) reports.value = recordsOf(answer?.reports)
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
