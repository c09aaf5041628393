import { remoteCall, resultOf } from '@/app/remoteCall'
import { accepted } from '@/shared/answers/failures'
import { MAKING } from '@/shared/steps/unanswered'
import { useAction } from '@/shared/steps/useAction'
import { SERVER_PATIENCE } from '../widgets/patience'
import type { PendingDeployment } from '../widgets/useDeployment'
import type { ServerChoice } from '../widgets/useServerChoice'

export interface ServerOrder extends ServerChoice {
  name: string
  brokerId: number | null
  accountId: number | null
}

/**
 * Rents a server for an order manager. The page holds this action, not the dialog: a reopened dialog still knows of an
 * order without an answer, and doesn't buy a second server unseen.
 */
export const useDeploy = (reload: () => Promise<boolean>, queued: (deployment?: PendingDeployment) => void) =>
  useAction(
    async ({ brokerId, accountId, ...server }: ServerOrder) => {
      const body = {
        ...server,
        demate_provider_model_id: brokerId,
        demate_accounts_model_id: accountId || null,
      }
      const answer = await remoteCall('orderManager', 'cloudDeploy', body, {
        ...SERVER_PATIENCE,
        keepsSession: true,
      })
      const data = resultOf(answer)
      return accepted({ ...data, success: data?.success === true })
    },
    {
      done: (_answer, { name }) => ['info', `Deployment queued for "${name}". Provisioning...`],
      failed: 'Deployment failed',
      record: () => 'new order manager',
      shows: reload,
      unsure: MAKING,
      then({ instance }, { name, provider, region, size }) {
        const { id, status = 'provisioning' } = instance ?? {}
        queued(id === undefined ? undefined : { cloudInstanceId: id, name, provider, region, size, status })
      },
    },
  )
