import { useRouter } from 'vue-router'
import { answerData, remoteCall } from '@/app/remoteCall'
import { nameAndEmail, userName } from '@/shared/formats/userNames'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import { useAuthStore } from './authStore'

interface Impersonated {
  id: number
  name?: string | null
  /** The question names the address, if it is given. */
  email?: string | null
}

interface ImpersonateOptions {
  /** Shown when the failure brings no text of its own. A function gives the text of any failure. */
  failed?: string | (() => string)
  /** Text before a failure in the log. */
  label?: string
  /** How many milliseconds the notice of success stays. */
  timeout?: number
  /** Whether to ask first. `false` where pressing the button is answer enough. */
  asks?: boolean
  /** Whether the Escape key closes the question. */
  escapable?: boolean
  /** The notice of success, to which the user's name is added. */
  done?: { type: 'info' | 'positive'; text: string }
  /** The path at which the session as the user begins. */
  home?: string
  /**
   * How an answer counts that lacks the token or the user: as a failure, or not at all. It never replaces the
   * administrator's own session.
   */
  half?: 'fails' | 'ignored'
}

/** Lets an administrator act as a user. */
export function useImpersonate({
  failed = 'Failed to impersonate',
  label,
  timeout = 3000,
  asks = true,
  escapable = true,
  done = { type: 'info', text: 'Logged in as' },
  home = '/dashboard',
  half = 'fails',
}: ImpersonateOptions = {}) {
  const auth = useAuthStore()
  const router = useRouter()

  return useAction(
    async ({ id: userId }: Impersonated) => {
      const answer = await remoteCall('admin', 'impersonateUser', { data: { userId } })
      const { token, user, impersonating } = answerData(answer) ?? {}
      if (token && user) return { token, user, impersonating }
      if (half === 'fails') throw new Error('The answer holds no session')
      return null
    },
    {
      reads: 'newest',
      ask: (user) => (asks ? { title: 'Impersonate User', message: `Login as ${nameAndEmail(user)}?`, escapable } : ''),
      failed,
      label,
      then(grant, target) {
        if (!grant) return
        auth.storeToken(grant.token, grant.user, grant.impersonating)
        notify(done.type, `${done.text} ${userName(target)}`, { timeout })
        return router.push(home)
      },
    },
  )
}
