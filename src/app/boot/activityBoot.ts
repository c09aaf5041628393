import { useActivityStore } from '@/stores/activityStore'

export function activityBoot(): void {
  const activity = useActivityStore()
  activity.startFlushInterval()
  window.addEventListener('beforeunload', () => activity.flushSyncViaBeacon())
}
