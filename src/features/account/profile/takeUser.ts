import { pathCall } from '@/app/pathCall'
import { resultOf } from '@/app/remoteCall'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { useAuthStore } from '@/stores/authStore'
import { isUser } from '@/shared/answers/accountAnswers'
import type { UserAnswer } from '@/types/remote/profile'

/** Puts the user record that a change of the account answers into the session. Tells whether there was one. */
export async function takeUser(request: Promise<UserAnswer>): Promise<boolean> {
  const sameSession = sessionGuard()
  const user = (await request).data?.user
  if (!isUser(user) || !sameSession()) return false
  useAuthStore().replaceUser(user)
  return true
}

/** Loads the user's own record, which another device may have changed. */
export const reloadUser = () => takeUser(pathCall('GET /user').then((answer) => ({ data: { user: resultOf(answer) } })))
