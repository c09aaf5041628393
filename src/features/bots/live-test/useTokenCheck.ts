import { ref } from 'vue'
import { startBrokerAuth } from '@/app/mobileAuth'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { leaveFor } from '@/shared/outside/leaveFor'
import { isWebAddress } from '@/shared/outside/links'
import { noteVisit } from '@/shared/outside/ownVisits'
import { isNativeApp } from '@/shared/page/nativeApp'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify, passingNotice } from '@/shared/steps/notify'
import { checkToken } from './api'
import { useCheck } from './useCheck'

/** Checks whether the broker accepts the user's access token, and leads to a new one. */
export function useTokenCheck() {
  const hasDemateAccount = ref(false)
  const validateUrl = ref('')

  const check = useCheck(
    checkToken,
    (answer) => {
      hasDemateAccount.value = answer.hasDemateAccount
      validateUrl.value = answer.validateUrl
      if (answer.isTokenValid) notify('positive', 'Token is valid')
      else notify('negative', 'Token is invalid or expired')
      return answer.isTokenValid
    },
    () => notify('negative', 'Failed to check token'),
  )

  async function revalidate(): Promise<void> {
    const address = validateUrl.value
    if (!isWebAddress(address)) {
      notify('negative', 'Validation URL not available')
      return
    }
    const isSameSession = sessionGuard()
    const message = 'You will be redirected to Upstox to authorize your token.'
    if (!(await confirmAction({ title: 'Validate Token', message })) || !isSameSession()) return
    if (!isNativeApp()) {
      noteVisit('broker')
      await leaveFor(address)
      // A step back brings the page as it was left, while the broker may have given a new token.
      if (isSameSession()) await check.run()
      return
    }
    await startBrokerAuth(
      address,
      () => {
        notify('positive', 'Token validated')
        void check.run()
      },
      (error) => passingNotice('negative', `Token validation failed: ${error}`),
    )
  }

  return { ...check, hasDemateAccount, revalidate }
}
