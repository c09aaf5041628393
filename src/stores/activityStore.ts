import { uid } from 'quasar'
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { serviceAddress } from '@/app/config'
import { pathCall } from '@/app/pathCall'
import { TOKEN_KEY, bearer } from '@/app/sessionToken'
import { onSessionEnd } from '@/shared/loads/sessionGuard'
import type { ActivityRecord } from '@/types/system'
import { useAuthStore } from './authStore'

const VISIT_KEY = 'orvix_activity_session_id'
const FLUSH_EVERY = 30 * 60 * 1000

/** Returns the id of this visit. Each tab has its own, and keeps it over a reload. */
function visitId(): string {
  try {
    const known = sessionStorage.getItem(VISIT_KEY)
    if (known) return known
  } catch {
    // Storage that can't be read gives a fresh id.
  }
  const fresh = uid()
  try {
    sessionStorage.setItem(VISIT_KEY, fresh)
  } catch {
    // The id then lasts as long as the page.
  }
  return fresh
}

/**
 * Records which screens a visitor opens, and sends that to the service in batches. A batch that fails is dropped. None
 * ever leaves with the token of another person than the one who opened its screens.
 */
export const useActivityStore = defineStore('activityStore', () => {
  const auth = useAuthStore()
  const activities = ref<ActivityRecord[]>([])
  const sessionId = visitId()
  const flushing = ref(false)
  let flushTimer: ReturnType<typeof setInterval> | undefined
  /** The token that was held when the queue last grew. */
  let ownToken = ''

  const count = computed(() => activities.value.length)

  function track(type: string, path: string, data: ActivityRecord['data'] = null): void {
    ownToken = auth.accessToken
    activities.value.push({ type, path, data, occurred_at: new Date().toISOString(), session_id: sessionId })
  }

  function takeQueue(): ActivityRecord[] {
    const batch = activities.value
    activities.value = []
    return batch
  }

  async function flush(): Promise<void> {
    if (!count.value || flushing.value) return
    // Another tab may have signed in somebody else, whose token an ordinary request would take.
    if (ownToken !== (localStorage.getItem(TOKEN_KEY) ?? '')) return flushSyncViaBeacon()
    flushing.value = true
    try {
      await pathCall('POST /user-activities/batch', { body: { activities: takeQueue() }, keepsSession: true })
    } catch {
      // The failed batch is dropped.
    } finally {
      flushing.value = false
    }
  }

  /** Sends the queue while the page is being left, or before the session ends. */
  function flushSyncViaBeacon(): void {
    if (!count.value) return
    void fetch(serviceAddress('/api/v1/user-activities/batch'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(ownToken && { Authorization: bearer(ownToken) }) },
      body: JSON.stringify({ activities: takeQueue() }),
      keepalive: true,
      credentials: 'include',
    }).catch(() => undefined)
  }

  onSessionEnd(flushSyncViaBeacon)

  function stopFlushInterval(): void {
    clearInterval(flushTimer)
  }

  function startFlushInterval(): void {
    stopFlushInterval()
    flushTimer = setInterval(() => void flush(), FLUSH_EVERY)
  }

  return {
    activities,
    sessionId,
    flushing,
    count,
    track,
    flush,
    flushSyncViaBeacon,
    startFlushInterval,
    stopFlushInterval,
  }
})
