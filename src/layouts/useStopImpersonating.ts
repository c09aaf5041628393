import { useRouter } from 'vue-router'
import { remoteCall } from '@/app/remoteCall'
import { confirmAction } from '@/shared/confirmAction'
import { ServiceFailure, apiErrorMessage, logFailure } from '@/shared/failures'
import { notify } from '@/shared/notify'
import { sessionGuard } from '@/shared/sessionGuard'
import { useAuthStore } from '@/stores/authStore'

const FAILED = 'Failed to stop impersonation'

/** Gives an administrator who acts as a user the own session back. */
export function useStopImpersonating() {
  const auth = useAuthStore()
  const router = useRouter()

  return async (): Promise<void> => {
    const agreed = await confirmAction({
      title: 'Exit Impersonation',
      message: 'Return to your admin account?',
      ok: 'Return to Admin',
      cancel: 'Stay',
      color: 'warning',
    })
    const adminId = auth.impersonation?.admin_id
    if (!agreed || adminId === undefined) return

    const sameSession = sessionGuard()
    try {
      const answer = await remoteCall('admin', 'stopImpersonating', { data: { adminId } })
      if (!sameSession()) return
      const { token, user } = answer.data ?? {}
      if (!token || !user) throw new ServiceFailure(FAILED, { status: 200, body: answer })
      auth.storeToken(token, user)
      notify('positive', 'Returned to admin account', { timeout: 3000 })
      await router.push('/admin/users')
    } catch (error) {
      logFailure(error, 'Failed to stop impersonation:')
      notify('negative', apiErrorMessage(error, FAILED))
    }
  }
}
