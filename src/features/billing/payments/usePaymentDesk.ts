import { shallowRef, watch, type VNode } from 'vue'
import { noteRequest } from '@/shared/outside/paymentsUnderWay'
import type { PaymentDesk } from './payment'
import { endArrived } from './underWay'
import { useCheckout } from './useCheckout'

/** Runs the payments of a screen, which has to draw the `dialogs`. */
export function usePaymentDesk(screen: Pick<PaymentDesk, 'catalogue' | 'orderOf' | 'load' | 'refresh'>) {
  const dialogs = shallowRef<{ id: number; draw: () => VNode }[]>([])
  let lastId = 0

  function show(dialog: (end: () => void) => VNode): void {
    const id = ++lastId
    const end = () => (dialogs.value = dialogs.value.filter((shown) => shown.id !== id))
    dialogs.value = [...dialogs.value, { id, draw: () => dialog(end) }]
  }

  watch(
    screen.catalogue,
    (now) => {
      endArrived(now)
      noteRequest(Boolean(now?.pending_request))
    },
    { flush: 'sync' },
  )

  const { starting, start } = useCheckout(() => desk)
  const desk: PaymentDesk = { ...screen, start, show }
  return { desk, dialogs, starting }
}
