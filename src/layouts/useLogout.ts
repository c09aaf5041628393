import { useRouter } from 'vue-router'
import { tellingLoss } from '@/shared/forms/useUnsaved'
import { confirmAction } from '@/shared/steps/confirmAction'

/**
 * Returns a function that logs out after a question. No other question follows, since whoever has said yes may have
 * turned away: this one tells what is lost. The navigation guard of "/logout" ends the session.
 */
export function useLogout() {
  const router = useRouter()
  return async (): Promise<void> => {
    const message = tellingLoss('Are you sure you want to log out?')
    const question = { title: 'Log Out', message, danger: true }
    if (await confirmAction(question)) await router.push('/logout')
  }
}
