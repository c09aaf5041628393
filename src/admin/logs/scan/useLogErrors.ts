import { computed, shallowRef, watch } from 'vue'
import type { FilterField } from '@/shared/forms/fields'
import { useList } from '@/shared/loads/useList'
import { useAction } from '@/shared/steps/useAction'
import type { ScannedLogError } from '@/types/logFile'
import { reasonOr } from '../answers'
import { analyse, fetchErrors, noCounts, resolve, scanLogs, type LogErrorFilters } from './logErrors'

const fields: FilterField<LogErrorFilters>[] = [
  {
    name: 'severity',
    label: 'Severity',
    clearable: true,
    onDemand: true,
    options: [
      { value: 'critical', label: 'Critical' },
      { value: 'error', label: 'Error' },
      { value: 'warning', label: 'Warning' },
    ],
  },
  {
    name: 'resolved',
    label: 'Status',
    clearable: true,
    onDemand: true,
    options: [
      { value: 'false', label: 'Unresolved' },
      { value: 'true', label: 'Resolved' },
    ],
  },
  { name: 'search', label: 'Search', kind: 'search', placeholder: 'Search', wait: 0, keepsPage: true },
]

/** Lists what scans of the logs have found, and has findings analysed and resolved. */
export function useLogErrors() {
  const list = useList(fetchErrors, { fields, failureText: reasonOr('Failed to load errors') })

  const counts = computed(() => list.answer && { ...noCounts, ...list.answer.counts })
  const { run: scan, busy: isScanning } = useAction(scanLogs, {
    done: ({ message }) => message || 'Scan completed',
    failed: reasonOr('Failed to scan logs'),
    shows: () => list.load(),
  })

  /** The finding that is shown in detail. It changes with the list. */
  const opened = shallowRef<ScannedLogError | null>(null)
  watch(
    () => list.rows,
    (rows) => (opened.value = rows.find(({ id }) => id === opened.value?.id) ?? opened.value),
  )

  const follow = {
    then({ finding }: { finding?: ScannedLogError }) {
      if (!finding) return
      list.replace(finding)
      if (opened.value?.id === finding.id) opened.value = finding
    },
    shows: () => list.load({ silent: true }),
  }
  const analysis = useAction(analyse, {
    done: 'AI analysis completed',
    failed: reasonOr('Analysis failed'),
    ...follow,
  })
  const resolution = useAction(resolve, {
    done: 'Error marked as resolved',
    failed: reasonOr('Failed to resolve'),
    ...follow,
  })

  return { list, counts, scan, isScanning, opened, analysis, resolution }
}
