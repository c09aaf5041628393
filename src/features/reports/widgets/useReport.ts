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

/** What narrows a report, by the names that the service has for it. */
export interface ReportQuery {
  /** None: all days. */
  dateFor?: 'today' | null
  userId?: Numeric | null
  market?: MarketKey | null
  botId?: Numeric | null
  /** Year-month. */
  month?: string
}

export interface ReportOptions<Data> {
  /** Staff read about all users, or about a chosen one. */
  isStaff?: boolean
  /** Those that the report has, with what they begin with. */
  filters: ReportQuery
  read: (answer: ReportAnswer) => Data
  /** Put before a failure in the log. */
  label?: string
  /** Shown after a failed load, wherever the reader is. */
  notice?: string
}

/** Names for its charts the choice that a report is shown for: another one begins with all of its data in view. */
export const reportView: InjectionKey<ComputedRef<string>> = Symbol('report view')

/**
 * Loads a report, and loads it again when a filter changes. `data` can always be read; whether it belongs to the
 * filters that are set, `isCurrent` tells, and the report's page shows nothing else.
 */
export function useReport<Data>(key: ReportKey, options: ReportOptions<Data>) {
  const { isStaff = false, read, label = 'Failed to load report data:', notice = '' } = options
  const store = useReportStore()
  const filters = shallowRef(options.filters)
  /** With a new day, what was chosen stays, and the rest begins anew: the present month may be another one by then. */
  const chosen = computed<ReportQuery>({
    get: () => changedIn(filters.value, options.filters),
    set: (kept) => (filters.value = { ...options.filters, ...kept }),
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
      ...(notice && { report: 'notice', failureText: () => notice }),
    },
  )

  /** Loads even if nothing is new, so that a press on what is chosen refreshes it. */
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

/** What the page around a report needs of it. */
export type Report = Omit<ReturnType<typeof useReport>, 'data'>
