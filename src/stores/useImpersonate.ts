import { useRouter } from 'vue-router'
import { remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/notify'
import { useAction } from '@/shared/useAction'
import { useAuthStore } from './authStore'

interface Impersonated {
  id: number
  name?: string
}

const nameOf = ({ id, name }: Impersonated) => name || `User #${id}`

/** Lets an administrator act as a user. */
export function useImpersonate() {
  const auth = useAuthStore()
  const router = useRouter()

  return useAction(
    async ({ id: userId }: Impersonated) => {
      const { data } = await remoteCall('admin', 'impersonateUser', { data: { userId } })
      if (!data?.token) throw new Error('The answer holds no session')
      return data
    },
    {
      ask: (user) => ({ title: 'Impersonate User', message: `Login as ${nameOf(user)}?` }),
      failed: () => 'Failed to impersonate user',
      then({ token, user, impersonating }, target) {
        auth.storeToken(token, user, impersonating)
        notify('info', `Logged in as ${nameOf(target)}`)
        return router.push('/dashboard')
      },
    },
  )
}
