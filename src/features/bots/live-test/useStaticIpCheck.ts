import { shallowRef } from 'vue'
import { recordsOf } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import { requestOrderManager } from '@/stores/demateAccounts'
import type { AllottedOrderManager } from '@/types/liveTest'
import { getStaticIpConfig } from './api'
import { useCheck } from './useCheck'

/**
 * Checks whether the user has an order manager. It sends the user's orders from a fixed address, which the broker asks
 * for.
 */
export function useStaticIpCheck() {
  const orderManagers = shallowRef<AllottedOrderManager[]>([])

  const check = useCheck(
    getStaticIpConfig,
    ({ orderManagerCount: count, orderManagers: found }) => {
      orderManagers.value = recordsOf(found)
      if (count > 0) notify('positive', `Found ${count} Order Manager(s)`)
      else notify('warning', 'No Order Manager allocated. Request one to proceed.')
      return count > 0
    },
    () => notify('negative', 'Failed to check static IP configuration'),
  )

  const request = useAction(() => requestOrderManager(), {
    done: 'Order Manager request submitted. Our team will review it shortly.',
    failed: 'Failed to submit request',
    label: 'Failed to request Order Manager',
  })

  return { ...check, orderManagers, request: request.run, requesting: request.busy }
}
