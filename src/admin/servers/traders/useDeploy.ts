import { remoteCall } from '@/app/remoteCall'
import { useAction } from '@/shared/useAction'
import { ALLOCATABLE_TYPES, entriesOf, type Chosen } from '../widgets/allocatables'
import { lostOrders } from '../widgets/lostOrders'
import { SERVER_PATIENCE } from '../widgets/patience'
import type { ServerChoice } from '../widgets/useServerChoice'

export interface ServerOrder extends ServerChoice {
  name: string
  priority: number
  chosen: Chosen
}

const lost = lostOrders()

/** Rents a server for a trader manager. It outlives the dialog, so that no reopened one buys a second server unseen. */
export const useDeploy = (reload: () => Promise<boolean>, queued: () => void) =>
  useAction(
    ({ chosen, ...server }: ServerOrder) => {
      const allocations = ALLOCATABLE_TYPES.flatMap((type) => entriesOf(type, chosen[type], 0))
      const body = { ...server, ...(allocations.length && { allocations }) }
      return remoteCall('traderManager', 'cloudDeploy', body, SERVER_PATIENCE)
    },
    {
      ask: lost.ask,
      done: 'Deployment queued. VPS will be ready shortly.',
      failed: 'Deploy failed.',
      record: () => 'new trader manager',
      shows: reload,
      unanswered: lost.unanswered,
      then() {
        lost.forget()
        queued()
      },
    },
  )
