import { useDebounceFn, useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { useChannel } from '@/app/useChannel'
import { isPlanAwaited, tellsOfPayments } from '@/shared/outside/paymentsUnderWay'
import { isSeen } from '@/shared/page/pageSight'
import { useAuthStore } from './authStore'

/** Several notices in a row are one piece of news. */
const PAUSE = 300

/**
 * Staff approve a claim, a slow bank confirms: the user's plan changes wherever they are by then. `refresh` follows each
 * notice that is sent to them alone, what another tab learns of a payment, and each return to the page while a payment or
 * a claim is open.
 */
export function usePlanNews(refresh: () => unknown): void {
  const auth = useAuthStore()
  const tell = useDebounceFn(refresh, PAUSE)
  useChannel(() => (auth.user.id ? `user.${auth.user.id}` : null), { '.notification.created': tell })
  useEventListener(window, 'storage', (event) => {
    if (tellsOfPayments(event)) void tell()
  })
  watch(isSeen, (seen) => {
    if (seen && isPlanAwaited()) void tell()
  })
}
