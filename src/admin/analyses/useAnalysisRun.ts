import { ref, shallowRef, watch } from 'vue'
import { useAction } from '@/shared/useAction'
import type { List } from '@/shared/useList'
import type { AnalysisOrder, AnalysisRun } from '@/types/analyses'
import { fetchNewest, startAnalysis, type AnalysisKind } from './api'

/** Whether an analysis is being made, also for who reads a later page of them. */
export function useRunsUnderWay(kind: AnalysisKind, list: List<AnalysisRun>) {
  const newest = shallowRef<readonly AnalysisRun[]>([])
  watch(
    () => list.rows,
    (rows) => {
      if (list.page === 1) newest.value = rows
    },
  )
  return {
    isOneUnderWay: () =>
      [...newest.value, ...list.rows].some(({ status }) => ['pending', 'processing'].includes(status)),
    /** Loads what is shown, in its place. */
    async reload(): Promise<boolean> {
      const isLoaded = list.load()
      if (list.page > 1) newest.value = await fetchNewest(kind)
      return isLoaded
    },
  }
}

/** Orders runs of an analysis; `isOrdering` while the dialog for one is open. */
export function useAnalysisRun(
  kind: AnalysisKind,
  runs: ReturnType<typeof useRunsUnderWay>,
  /** Shows a run that was ordered here. */
  showNewest: () => Promise<boolean>,
) {
  const isOrdering = ref(false)
  const { run, busy, failure } = useAction((order: AnalysisOrder) => startAnalysis(kind, order), {
    record: () => kind,
    ask: () =>
      runs.isOneUnderWay()
        ? { title: 'Run another one?', message: 'An analysis is still being made. Pay for another one?', ok: 'Run' }
        : '',
    label: 'Analysis failed',
    failed: 'The analysis could not be started',
    inPlace: true,
    away: () => 'The analysis has been ordered',
    then() {
      isOrdering.value = false
      void showNewest()
    },
    recheck: showNewest,
    shows: runs.reload,
  })
  return { run, busy, failure, isOrdering }
}
