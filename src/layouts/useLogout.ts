import { useRouter } from 'vue-router'
import { confirmAction } from '@/shared/steps/confirmAction'

/** Returns a function that logs out after a question. The navigation guard of "/logout" ends the session. */
export function useLogout() {
  const router = useRouter()
  return async (): Promise<void> => {
    const question = { title: 'Log Out', message: 'Are you sure you want to log out?', danger: true }
    if (await confirmAction(question)) await router.push('/logout')
  }
}
