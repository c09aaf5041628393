import { useRouter } from 'vue-router'
import { remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/notify'
import { useAction } from '@/shared/useAction'
import { nameAndEmail, userName } from '@/shared/userNames'
import { useAuthStore } from './authStore'

interface Impersonated {
  id: number
  name?: string
  /** Named in the question when it is given. */
  email?: string
}

interface ImpersonateOptions {
  /** Shown when the failure brings no text of its own; as a function, the text of any failure. */
  failed?: string | (() => string)
  /** Milliseconds that the notice of success stays. */
  timeout?: number
}

/** Lets an administrator act as a user. */
export function useImpersonate({ failed = 'Failed to impersonate', timeout = 3000 }: ImpersonateOptions = {}) {
  const auth = useAuthStore()
  const router = useRouter()

  return useAction(
    async ({ id: userId }: Impersonated) => {
      const { data } = await remoteCall('admin', 'impersonateUser', { data: { userId } })
      // Half a grant would cost the administrator the own session.
      if (!data?.token || !data.user) throw new Error('The answer holds no session')
      return data
    },
    {
      ask: (user) => ({ title: 'Impersonate User', message: `Login as ${nameAndEmail(user)}?` }),
      failed,
      then({ token, user, impersonating }, target) {
        auth.storeToken(token, user, impersonating)
        notify('info', `Logged in as ${userName(target)}`, { timeout })
        return router.push('/dashboard')
      },
    },
  )
}
