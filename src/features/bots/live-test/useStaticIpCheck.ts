import { shallowRef } from 'vue'
import { notify } from '@/shared/notify'
import { recordsOf } from '@/shared/rows'
import { useAction } from '@/shared/useAction'
import { requestOrderManager } from '@/stores/demateAccounts'
import type { AllottedOrderManager } from '@/types/liveTest'
import { getStaticIpConfig } from './api'
import { useCheck } from './useCheck'

/** Whether the user's orders leave from an address that the broker can know. */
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
  })

  return { ...check, orderManagers, request: request.run, requesting: request.busy }
}
