import { computed } from 'vue'
import { startBrokerAuth } from '@/app/mobileAuth'
import { isWebAddress, openExternal } from '@/shared/outside/links'
import { noteVisit } from '@/shared/outside/ownVisits'
import { isNativeApp } from '@/shared/page/nativeApp'
import { notify, passingNotice } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'

/** Tells whether the broker still accepts the user's token, and opens the broker's page that renews it. */
export function useBrokerToken(onValidated: () => unknown) {
  const auth = useAuthStore()

  const isTokenValid = computed(() => Boolean(auth.AccountSnapshot?.isAccessTokenValid))
  const validationAddress = computed(() => {
    const address = auth.AccountSnapshot?.userTokenValidateUrl
    return !isTokenValid.value && isWebAddress(address) ? address : null
  })

  function validateBrokerToken(): void {
    const address = validationAddress.value
    if (!address) return
    if (!isNativeApp()) {
      noteVisit('broker')
      openExternal(address)
      return
    }
    void startBrokerAuth(
      address,
      () => {
        notify('positive', 'Token validated successfully')
        onValidated()
      },
      (reason) => passingNotice('negative', `Token validation failed: ${reason}`),
    )
  }

  return { isTokenValid, validationAddress, validateBrokerToken }
}
