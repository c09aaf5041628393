import { computed, shallowRef } from 'vue'
import { remoteCall, resultOf } from '@/app/remoteCall'
import { snapshotIn } from '@/shared/answers/accountAnswers'
import { logFailure } from '@/shared/answers/failures'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { sharedAnswers } from '@/shared/loads/sharedAnswers'
import { reloadable } from '@/shared/steps/reloads'
import type { SessionUser } from '@/types/session'
import type { AccountSnapshot } from '@/types/snapshot'
import { usePlanStore } from './planStore'

/** Holds the account's summary for the session store. Some answers also tell the person's role. */
export function useAccountSnapshot(takeRole: (role: SessionUser['role']) => void) {
  const AccountSnapshot = shallowRef<AccountSnapshot>()
  const newestSnapshot = newestOnly()
  let snapshotLoad: Promise<boolean> | undefined
  /** The period that the summary was last asked for. */
  let snapshotPeriod: string | undefined
  let snapshotAskedAt = 0

  /**
   * Loads the account's summary. A failed or unreadable answer leaves the one that is held. A load that a newer one
   * outdates ends with that one, so that its caller finds the summary too. Tells whether it succeeded.
   */
  async function fetchDashboard(period?: string): Promise<boolean> {
    snapshotPeriod = period
    snapshotAskedAt = Date.now()
    const own = loadSnapshot(period)
    snapshotLoad = own
    const isHeld = await own
    if (snapshotLoad === own) return isHeld
    return (await snapshotLoad) ?? false
  }

  /**
   * Tells whether anybody has asked for the summary of this period during the last `pause` milliseconds. The clock may
   * have been set back since.
   */
  const isDashboardRecent = (pause: number, period?: string): boolean =>
    Boolean(AccountSnapshot.value) && snapshotPeriod === period && Math.abs(Date.now() - snapshotAskedAt) < pause

  /**
   * Like `fetchDashboard`, for screens that follow the account: a summary that anybody has asked for during the last
   * `pause` milliseconds will do.
   */
  async function followDashboard(pause: number, period?: string): Promise<boolean> {
    if (!isDashboardRecent(pause, period)) return fetchDashboard(period)
    return (await snapshotLoad) ?? false
  }

  /** Brings the summary up to date, for the period that it was last asked for. */
  const { load: refreshDashboard, reload: snapshotReload } = reloadable(() => fetchDashboard(snapshotPeriod), [])

  const askSnapshot = sharedAnswers((args: { for?: 'today' }) =>
    remoteCall('users', 'getDashboard', args, { keepsSession: true }),
  )

  async function loadSnapshot(period?: string): Promise<boolean> {
    const isNewest = newestSnapshot()
    try {
      const data = resultOf(await askSnapshot(period === 'today' ? { for: 'today' } : {}))
      if (!isNewest()) return false
      const snapshot = snapshotIn(data)
      if (snapshot) {
        holdSnapshot(snapshot)
        return true
      }
      console.warn('Dashboard response did not contain valid AccountSnapshot data:', data)
      if (!AccountSnapshot.value) {
        console.error('No AccountSnapshot data available and no previous data to fall back to')
      }
    } catch (error) {
      if (!isNewest()) return false
      logFailure(error, 'Error loading dashboard data:')
      if (!AccountSnapshot.value) console.error('Dashboard fetch failed and no previous data available')
    }
    return false
  }

  function holdSnapshot(snapshot: AccountSnapshot): void {
    AccountSnapshot.value = snapshot
    usePlanStore().setFromDashboard(snapshot)
    if (snapshot.userRole != null) takeRole(snapshot.userRole)
  }

  return {
    AccountSnapshot,
    fetchDashboard,
    isDashboardRecent,
    followDashboard,
    refreshDashboard,
    isRefreshingDashboard: computed(() => snapshotReload.running > 0),
  }
}
