import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { accepted, apiErrorMessage } from '@/shared/failures'
import { notify } from '@/shared/notify'
import { useLoad, type LoadContext } from '@/shared/useLoad'
import { useAuthStore } from '@/stores/authStore'
import type { ServiceStatus, ServiceStatusReport } from '@/types/serviceStatus'

interface Checked {
  services: ServiceStatus[]
  checkedAt: string
}

/** What was shown before stays when a load fails; a notice says why it did. */
export function useServiceStatus() {
  const auth = useAuthStore()

  async function fetchStatus({ isWanted }: LoadContext): Promise<Checked> {
    /** Tells a failure and hands it back to be thrown. */
    const fail = (type: 'negative' | 'warning', text: string, timeout: number, error: unknown = new Error(text)) => {
      if (isWanted()) notify(type, text, { timeout })
      return error
    }
    if (!auth.accessToken) throw fail('negative', 'Authentication required', 2000)
    const report = await http
      .get<ServiceStatusReport | null>(serviceAddress('/api/v1/service-status'))
      .then(({ data }) => accepted(data))
      .catch((error: unknown) => {
        throw fail('negative', apiErrorMessage(error, 'Failed to load service status'), 3000, error)
      })
    if (!Array.isArray(report?.services)) throw fail('warning', 'Invalid response format', 2000)
    return { services: report.services, checkedAt: report.checkedAt ?? '' }
  }

  return useLoad<Checked>(fetchStatus, {
    initial: { services: [], checkedAt: '' },
    label: 'Error loading service status:',
  })
}
