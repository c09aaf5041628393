import { always } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import type { UserTroubleshootData } from '@/types/userView'
import { fetchTroubleshooting, fetchUserView, type UserView } from './api'

/** Loads all that the screen shows of its user. */
export function useUserView(userId: number) {
  const view = useLoad((): Promise<UserView | null> => fetchUserView(userId), {
    initial: null,
    immediate: false,
    report: 'notice',
    failureText: always('Failed to load user data'),
  })
  const traces = useLoad((): Promise<UserTroubleshootData | null> => fetchTroubleshooting(userId), {
    initial: null,
    immediate: false,
    failureText: always('Could not load some troubleshooting data'),
  })

  async function loadUserView(showNotice = false): Promise<boolean> {
    const isNew = await view.load()
    if (isNew && showNotice) notify('positive', 'User data refreshed', { timeout: 1500 })
    return isNew
  }

  async function loadTroubleshootData(): Promise<void> {
    if (!(await traces.load()) && traces.failed.value) notify('warning', traces.failed.value)
  }

  return { view, traces, loadUserView, loadTroubleshootData }
}
