import { ref } from 'vue'
import type { List } from '@/shared/loads/useList'
import { useAction } from '@/shared/steps/useAction'
import type { AnalysisOrder, AnalysisRun } from '@/types/analyses'
import { isOneUnderWay, startAnalysis, type AnalysisKind } from './api'

/** Orders runs of an analysis. `isOrdering` tells whether the dialog for a run is open. */
export function useAnalysisRun(
  kind: AnalysisKind,
  list: List<AnalysisRun>,
  /** Shows the run that was ordered. */
  showNewest: () => Promise<boolean>,
) {
  const isOrdering = ref(false)
  const { run, busy, failure } = useAction((order: AnalysisOrder) => startAnalysis(kind, order), {
    record: () => kind,
    ask: async () =>
      (await isOneUnderWay(kind))
        ? { title: 'Run another one?', message: 'An analysis is still being made. Pay for another one?', ok: 'Run' }
        : '',
    label: 'Analysis failed',
    failed: 'The analysis could not be started',
    inPlace: true,
    // The notice speaks of the order alone: until the new forecast is made, the list shows the day's last one.
    done: 'The analysis has been ordered',
    shows: list.load,
    then() {
      isOrdering.value = false
      void showNewest()
    },
  })
  return { run, busy, failure, isOrdering }
}
