import { pathCall } from '@/app/pathCall'
import { always } from '@/shared/answers/failures'
import { useLoad, type LoadContext } from '@/shared/loads/useLoad'
import type { QueueWorkload } from '@/types/queueWorkload'
import type { ServiceStatus } from '@/types/serviceStatus'
import { fetchServiceReport, reportFailure } from './serviceReport'

const FAILED = 'Failed to load service status'

interface Checked {
  services: ServiceStatus[]
  checkedAt: string
  /** Sent to staff alone. */
  queueWorkload: Partial<QueueWorkload> | null
}

/** Loads the state of the service's parts. If that fails, the former state stays, and a notice says why. */
export function useServiceStatus(path: 'GET /service-status' | 'GET /admin/service-status') {
  async function fetchStatus(ask: LoadContext): Promise<Checked> {
    const report = await fetchServiceReport(() => pathCall(path), ask, FAILED)
    if (!Array.isArray(report?.services)) {
      if (ask.isWanted()) status.data.value = { ...status.data.value, queueWorkload: null }
      throw reportFailure(ask, 'warning', 'Invalid response format')
    }
    const { services, checkedAt, queueWorkload } = report
    return { services, checkedAt: checkedAt ?? '', queueWorkload: queueWorkload ?? null }
  }

  const status = useLoad<Checked>(fetchStatus, {
    initial: { services: [], checkedAt: '', queueWorkload: null },
    failureText: always(FAILED),
    label: 'Error loading service status:',
  })
  return status
}
