import { notify } from '@/shared/notify'
import { useLoad } from '@/shared/useLoad'
import type { UserTroubleshootData, UserViewData } from '@/types/userView'
import { fetchTroubleshooting, fetchUserView } from './api'

/** All that the screen knows of its user. */
export function useUserView(userId: number) {
  const view = useLoad((): Promise<UserViewData | null> => fetchUserView(userId), {
    initial: null,
    immediate: false,
    report: 'notice',
    failureText: () => 'Failed to load user data',
  })
  const traces = useLoad((): Promise<UserTroubleshootData | null> => fetchTroubleshooting(userId), {
    initial: null,
    immediate: false,
    failureText: () => 'Could not load some troubleshooting data',
  })

  async function refresh(): Promise<void> {
    if (await view.load()) notify('positive', 'User data refreshed', { timeout: 1500 })
  }

  async function loadTraces(): Promise<void> {
    if (!(await traces.load()) && traces.failed.value) notify('warning', traces.failed.value)
  }

  return { view, traces, refresh, loadTraces }
}
