import { startBrokerAuth } from '@/app/mobileAuth'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { leaveFor } from '@/shared/outside/leaveFor'
import { isWebAddress } from '@/shared/outside/links'
import { noteVisit } from '@/shared/outside/ownVisits'
import { isNativeApp } from '@/shared/page/nativeApp'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify, passingNotice } from '@/shared/steps/notify'
import type { DematAccount } from '@/types/demateAccount'

/**
 * Lets the user allow the service's access on the broker's own page. In the phone app, `reload` runs once that has
 * succeeded. In a browser the whole page leaves: `reload` runs if a step back brings it back as it was left.
 */
export async function authorise(account: DematAccount, reload: () => void): Promise<void> {
  const { validateUrl, can_validate, accessToken, demate_provider_name: provider } = account
  if (can_validate === false || !isWebAddress(validateUrl)) {
    notify('negative', 'Connect a real broker account before authorising it')
    return
  }
  const isSameSession = sessionGuard()
  const agreed = await confirmAction({
    title: accessToken ? 'Re-authorize Account' : 'Authorize Account',
    message: `You will be redirected to ${provider || 'your broker'} to authorise this account. After authorisation, you will be redirected back.`,
    escapable: true,
  })
  if (!agreed || !isSameSession()) return
  if (!isNativeApp()) {
    noteVisit('broker')
    await leaveFor(validateUrl)
    if (isSameSession()) reload()
    return
  }
  await startBrokerAuth(
    validateUrl,
    () => {
      notify('positive', 'Account authorised successfully')
      reload()
    },
    (reason) => passingNotice('negative', `Authorisation failed: ${reason}`),
  )
}
