import { useRouter } from 'vue-router'
import { remoteCall } from '@/app/remoteCall'
import { ServiceFailure } from '@/shared/answers/failures'
import { tellingLoss } from '@/shared/forms/useUnsaved'
import { useAction } from '@/shared/steps/useAction'
import { useAuthStore } from '@/stores/authStore'
import type { Impersonation } from '@/types/session'

const FAILED = 'Failed to stop impersonation'

/** Returns a function that gives an administrator who acts as a user their own session back. */
export function useStopImpersonating() {
  const auth = useAuthStore()
  const router = useRouter()

  async function stop(adminId: Impersonation['admin_id']) {
    const answer = await remoteCall('admin', 'stopImpersonating', { data: { adminId } }, { bringsSession: true })
    const { token, user } = answer.data ?? {}
    if (!token || !user) throw new ServiceFailure(FAILED, { status: 200, body: answer })
    return { token, user }
  }

  const { run } = useAction(stop, {
    ask: () => ({
      title: 'Exit Impersonation',
      message: tellingLoss('Return to your admin account?'),
      ok: 'Return to Admin',
      cancel: 'Stay',
      color: 'warning',
    }),
    done: 'Returned to admin account',
    failed: FAILED,
    timeout: 3000,
    repeatable: true,
    then({ token, user }) {
      auth.storeToken(token, user)
      return router.push('/admin/users')
    },
  })

  return async (): Promise<void> => {
    const adminId = auth.impersonation?.admin_id
    if (adminId !== undefined) await run(adminId)
  }
}
