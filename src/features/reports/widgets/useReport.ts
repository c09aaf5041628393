import { computed, shallowRef, type ComputedRef, type InjectionKey } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { changedIn } from '@/shared/forms/changes'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import { useReportStore } from '@/stores/reportStore'
import type { Numeric } from '@/types/api'
import type { MarketKey } from '@/types/market'
import type { ReportKey } from '@/types/report'
import { answerOf, type ReportAnswer } from './reportAnswer'

/** The filters of a report, under the service's names. */
export interface ReportQuery {
  /** Without a value, the report covers all days. */
  dateFor?: 'today' | null
  userId?: Numeric | null
  market?: MarketKey | null
  botId?: Numeric | null
  /** In the form 2026-03. */
  month?: string
}

export interface ReportOptions<Data> {
  /** Whether staff read the report, about all users or about a chosen one. */
  isStaff?: boolean
  /** The filters that the report has, with their first values. */
  filters: ReportQuery
  read: (answer: ReportAnswer) => Data
  /** Stands before a failure in the log. */
  label?: string
  /** The notice after a failed load. */
  notice?: string
}

/**
 * Tells a report's charts which filters their data belong to. After a change a chart begins with all of its data in
 * view.
 */
export const reportView: InjectionKey<ComputedRef<string>> = Symbol('report view')

/**
 * Loads a report, and loads it again when a filter changes. `data` can always be read; `isCurrent` tells whether it
 * belongs to the filters that are set, and the report's page shows it only then.
 */
export function useReport<Data>(key: ReportKey, options: ReportOptions<Data>) {
  const { isStaff = false, read, label = 'Failed to load report data:', notice = '' } = options
  const store = useReportStore()
  const filters = shallowRef(options.filters)
  /**
   * The filters that were changed. On a new day the screen keeps only these, since the present month may be another one
   * by then.
   */
  const chosen = computed<ReportQuery>({
    get: () => changedIn(filters.value, options.filters),
    set(kept) {
      filters.value = { ...options.filters, ...kept }
    },
  })
  useKeptChoice('report', chosen)

  function fetch({ botId = null, dateFor = null, userId, ...rest }: ReportQuery) {
    if (isStaff) return store.fetchAdminReportData(key, { botId, dateFor, userId })
    return store.fetchReportData(key, { botId, dateFor }, rest)
  }

  const { data, loading, failed, load } = useLoad(
    async () => {
      const query = JSON.stringify(filters.value)
      const payload = await fetch(filters.value)
      if (!isRecord(payload)) throw new Error('The answer is no report')
      return { query, report: read(answerOf(payload)) }
    },
    {
      initial: { query: '', report: read(answerOf({})) },
      label,
      report: notice ? 'notice' : 'log',
      failureText: notice ? () => notice : undefined,
    },
  )

  /** Changes filters and loads the report, even if nothing is new: a press on the present choice refreshes it. */
  function filter(change: ReportQuery): void {
    filters.value = { ...filters.value, ...change }
    void load()
  }

  return {
    isStaff,
    filters,
    data: computed(() => data.value.report),
    /** The filters that the data belong to. */
    view: computed(() => data.value.query),
    isKnown: computed(() => data.value.query !== ''),
    isCurrent: computed(() => data.value.query === JSON.stringify(filters.value)),
    loading,
    failed,
    load,
    filter,
  }
}

/** All that the page around a report needs: the report without its data. */
export type Report = Omit<ReturnType<typeof useReport>, 'data'>
