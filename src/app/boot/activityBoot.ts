import { useActivityStore } from '@/stores/activityStore'

export function activityBoot(): void {
  const activity = useActivityStore()
  activity.startFlushInterval()
  // iPhones hardly ever send the first of these events. Where both come, the second finds nothing left to send.
  for (const leaving of ['beforeunload', 'pagehide']) {
    window.addEventListener(leaving, () => activity.flushSyncViaBeacon())
  }
}
