import { useTimeoutFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { useFigures } from '@/admin/dashboards/widgets/useFigures'
import type { DataViewScope } from '@/features/reports/widgets/dataViewScope'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useReportStore } from '@/stores/reportStore'
import type { AdminReportFilters } from '@/types/report'
import type { BandFilter } from './bands'

type Filters = Pick<AdminReportFilters, 'userId' | 'botId' | 'tradeDateFrom' | 'tradeDateTo'>

const FAILED = 'Failed to load Brenlo report data'

/** In milliseconds. On the way to the 15th, a date passes through the 1st. */
const TYPING_PAUSE = 400

/** Loads the market trade report for what staff choose. Dates and the choice of today exclude each other. */
export function useMarketTradeReport() {
  const scope = ref<DataViewScope>('overall')
  const filters = shallowRef<Filters>({})
  const band = ref<BandFilter>('all')
  useKeptChoice('period of the report', scope)
  useKeptChoice('filters of the report', filters)
  useKeptChoice('target band', band)

  function query(): AdminReportFilters {
    const { userId, botId, tradeDateFrom, tradeDateTo } = filters.value
    return { botId, userId, dateFor: scope.value, ...(tradeDateFrom && { tradeDateFrom, tradeDateTo }) }
  }

  const asked = shallowRef(query())
  const reports = useReportStore()
  const report = useFigures(asked, () => reports.fetchAdminReportData('brenlo-dashboard', asked.value), {
    report: 'notice',
    label: 'Failed to load brenlo dashboard report:',
    failureText: FAILED,
    notice: () => FAILED,
  })

  /** Loads the report for the present choice. Asking again for the same is a refresh. */
  function ask(): void {
    const wanted = query()
    if (JSON.stringify(wanted) === JSON.stringify(asked.value)) void report.load()
    else asked.value = wanted
  }

  const settling = useTimeoutFn(settleDates, TYPING_PAUSE, { immediate: false })

  /** Takes over the dates once they have been typed. A last day without a first one is dropped. */
  function settleDates(): void {
    const { tradeDateFrom, tradeDateTo } = filters.value
    if (tradeDateFrom) scope.value = 'overall'
    filters.value = {
      ...filters.value,
      tradeDateFrom: tradeDateFrom || null,
      tradeDateTo: (tradeDateFrom && tradeDateTo) || null,
    }
    band.value = 'all'
    ask()
  }

  function chooseScope(chosen: DataViewScope): void {
    settling.stop()
    scope.value = chosen
    filters.value = { ...filters.value, tradeDateFrom: null, tradeDateTo: null }
    band.value = 'all'
    ask()
  }

  function filter(chosen: Filters): void {
    const hasNewDates = (['tradeDateFrom', 'tradeDateTo'] as const).some(
      (name) => (chosen[name] || null) !== (filters.value[name] || null),
    )
    filters.value = chosen
    if (hasNewDates || settling.isPending.value) settling.start()
    else ask()
  }

  return { report, scope, filters, band, chooseScope, filter }
}
