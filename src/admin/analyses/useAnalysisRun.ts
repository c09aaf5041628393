import { ref } from 'vue'
import { useAction } from '@/shared/useAction'
import type { AnalysisOrder, AnalysisRun } from '@/types/analyses'
import { startAnalysis, type AnalysisKind } from './api'

/** Orders runs of an analysis; `isOrdering` while the dialog for one is open. */
export function useAnalysisRun(
  kind: AnalysisKind,
  reload: () => Promise<boolean>,
  /** Those that are known. */
  runs: () => readonly AnalysisRun[],
) {
  const isOneUnderWay = () => runs().some(({ status }) => ['pending', 'processing'].includes(status))
  const isOrdering = ref(false)
  const { run, busy, failure } = useAction((order: AnalysisOrder) => startAnalysis(kind, order), {
    record: () => kind,
    ask: () =>
      isOneUnderWay()
        ? { title: 'Run another one?', message: 'An analysis is still being made. Pay for another one?', ok: 'Run' }
        : '',
    label: 'Analysis failed',
    failed: 'The analysis could not be started',
    inPlace: true,
    away: () => 'The analysis has been ordered',
    then() {
      isOrdering.value = false
      return reload()
    },
    shows: reload,
  })
  return { run, busy, failure, isOrdering }
}
