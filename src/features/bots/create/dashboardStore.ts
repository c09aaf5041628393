import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { remoteCall, resultOf } from '@/app/remoteCall'
import { logFailure, messageOf } from '@/shared/answers/failures'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { isRecord } from '@/shared/answers/rows'
import { snapshotIn } from '@/shared/answers/accountAnswers'
import { holdsUserData } from '@/stores/userData'
import type { AccountSnapshot } from '@/types/snapshot'

/** The account's summary, which tells the form of a new bot how many bots there are. */
export const useDashboardStore = defineStore('dashboardStore', () => {
  const snapshot = shallowRef<(AccountSnapshot & { bots?: unknown[] }) | null>(null)
  const loaded = ref(false)
  const loading = ref(false)
  const error = ref<string | null>(null)

  const begin = newestOnly()
  let pending: Promise<void> | undefined

  async function load(): Promise<void> {
    const isNewest = begin()
    loading.value = true
    error.value = null
    try {
      const data = resultOf(await remoteCall('users', 'getDashboard', {}, { keepsSession: true }))
      if (!isNewest()) return
      const found = snapshotIn(data)
      if (found) {
        const bots = isRecord(data) && Array.isArray(data.bots) ? { bots: data.bots } : {}
        snapshot.value = { ...found, ...bots }
        loaded.value = true
      } else {
        console.warn('Dashboard response did not contain valid AccountSnapshot data:', data)
        error.value = 'Invalid dashboard data received'
      }
    } catch (failure) {
      if (!isNewest()) return
      logFailure(failure, 'Error fetching dashboard data:')
      error.value = messageOf(failure, 'Failed to fetch dashboard')
    } finally {
      if (isNewest()) {
        loading.value = false
        pending = undefined
      }
    }
  }

  /** Loads the summary, or waits for a load that is under way. */
  function fetchDashboard(): Promise<void> {
    pending ??= load()
    return pending
  }

  function resetStore(): void {
    begin()
    pending = undefined
    snapshot.value = null
    loaded.value = false
    loading.value = false
    error.value = null
  }

  holdsUserData(resetStore)

  return { snapshot, loaded, loading, error, fetchDashboard, resetStore }
})
