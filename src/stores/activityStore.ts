import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { apiService } from '@/app/apiService'
import { serviceAddress } from '@/app/config'
import { TOKEN_KEY, bearer } from '@/app/http'
import type { ActivityRecord } from '@/types/system'

const VISIT_KEY = 'orvix_activity_session_id'
const FLUSH_EVERY = 30 * 60 * 1000

/** One id for each tab and visit; a reload keeps it. */
function visitId(): string {
  try {
    const known = sessionStorage.getItem(VISIT_KEY)
    if (known) return known
  } catch {
    // Storage that can't be read gives a fresh id.
  }
  const fresh = crypto.randomUUID()
  try {
    sessionStorage.setItem(VISIT_KEY, fresh)
  } catch {
    // The id then lasts as long as the page.
  }
  return fresh
}

/** Which screens a visitor opens, sent to the service in batches. A batch that fails is dropped. */
export const useActivityStore = defineStore('activityStore', () => {
  const activities = ref<ActivityRecord[]>([])
  const sessionId = visitId()
  const flushing = ref(false)
  let flushTimer: ReturnType<typeof setInterval> | undefined

  const count = computed(() => activities.value.length)

  function track(type: string, path: string, data: ActivityRecord['data'] = null): void {
    activities.value.push({ type, path, data, occurred_at: new Date().toISOString(), session_id: sessionId })
  }

  function takeQueue(): ActivityRecord[] {
    const batch = activities.value
    activities.value = []
    return batch
  }

  async function flush(): Promise<void> {
    if (!count.value || flushing.value) return
    flushing.value = true
    try {
      await apiService.post('/v1/user-activities/batch', { activities: takeQueue() }, {}, { skipErrorHandling: true })
    } catch {
      // Dropped.
    } finally {
      flushing.value = false
    }
  }

  /** Sends what is queued while the page is being left. */
  function flushSyncViaBeacon(): void {
    if (!count.value) return
    const token = localStorage.getItem(TOKEN_KEY)
    void fetch(serviceAddress('/api/v1/user-activities/batch'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(token && { Authorization: bearer(token) }) },
      body: JSON.stringify({ activities: takeQueue() }),
      keepalive: true,
      credentials: 'include',
    }).catch(() => undefined)
  }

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
