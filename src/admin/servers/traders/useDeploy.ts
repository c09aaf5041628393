import { remoteCall } from '@/app/remoteCall'
import { MAKING } from '@/shared/steps/unanswered'
import { useAction } from '@/shared/steps/useAction'
import { ALLOCATABLE_TYPES, entriesOf, type Chosen } from '../widgets/allocatables'
import { SERVER_PATIENCE } from '../widgets/patience'
import type { ServerChoice } from '../widgets/useServerChoice'

export interface ServerOrder extends ServerChoice {
  name: string
  priority: number
  chosen: Chosen
}

/**
 * Rents a server for a trader manager. The page holds this action, not the dialog: a reopened dialog still knows of an
 * order without an answer, and doesn't buy a second server unseen.
 */
export const useDeploy = (reload: () => Promise<boolean>, queued: () => void) =>
  useAction(
    ({ chosen, ...server }: ServerOrder) => {
      const allocations = ALLOCATABLE_TYPES.flatMap((type) => entriesOf(type, chosen[type], 0))
      const body = { ...server, ...(allocations.length && { allocations }) }
      return remoteCall('traderManager', 'cloudDeploy', body, SERVER_PATIENCE)
    },
    {
      done: 'Deployment queued. VPS will be ready shortly.',
      failed: 'Deploy failed.',
      record: () => 'new trader manager',
      shows: reload,
      unsure: MAKING,
      then: queued,
    },
  )
