import { useDebounceFn, useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { useChannel } from '@/app/useChannel'
import { isPlanAwaited, tellsOfPayments } from '@/shared/outside/paymentsUnderWay'
import { isSeen } from '@/shared/page/pageSight'
import { useAuthStore } from './authStore'

/** Milliseconds within which several notices count as one piece of news. */
const PAUSE = 300

/**
 * Calls `refresh` when the user's plan may have changed: staff approve a claim or a slow bank confirms, wherever the
 * user is by then. That is at each notice sent to the user alone, when another tab learns of a payment, and, while a
 * payment or a claim is open, at each return to the page and whenever notices come again after a broken line.
 */
export function usePlanNews(refresh: () => unknown): void {
  const auth = useAuthStore()
  const tell = useDebounceFn(refresh, PAUSE)
  const tellIfAwaited = () => {
    if (isPlanAwaited()) void tell()
  }
  useChannel(
    () => (auth.user.id ? `user.${auth.user.id}` : null),
    { '.notification.created': tell },
    { joined: tellIfAwaited },
  )
  useEventListener(window, 'storage', (event) => {
    if (tellsOfPayments(event)) void tell()
  })
  watch(isSeen, (seen) => {
    if (seen) tellIfAwaited()
  })
}
