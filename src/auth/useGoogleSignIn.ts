import { useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'
import { useRouter } from 'vue-router'
import { oauthOrigin } from '@/app/config'
import { startGoogleAuth } from '@/app/mobileAuth'
import { endVisit, noteVisit } from '@/shared/outside/ownVisits'
import { isNativeApp } from '@/shared/page/nativeApp'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import type { AuthAnswer } from '@/types/session'
import { clearGoogleQuery } from './googleAuthErrors'
import { useSignIn } from './useSignIn'

interface GoogleSignInOptions {
  from: 'login' | 'signup'
  busy: Ref<boolean>
  /** The path for somebody who has an account already. Without it, they return to the page that sent them here. */
  knownTo?: string
  failedText: string
  onFailure?: (message: string) => void
}

/**
 * Returns what the Google button does. A browser leaves for the service's page, while the phone app opens that page on
 * top of itself.
 */
export function useGoogleSignIn({ from, busy, knownTo, failedText, onFailure }: GoogleSignInOptions) {
  const auth = useAuthStore()
  const router = useRouter()
  const { signInBy, rememberWantedPath } = useSignIn()
  // Whoever sees the button has not come back from Google: a link that looks like a return is somebody else's. The phone
  // app may have been closed meanwhile, and opens here before the return arrives.
  if (!isNativeApp()) {
    endVisit('google')
    // After a step back, the browser may show the page as it was left.
    useEventListener(window, 'pageshow', ({ persisted }) => persisted && endVisit('google'))
  }

  async function succeed({ token, user, is_new_user }: AuthAnswer): Promise<void> {
    endVisit('google')
    const moved = await signInBy(() => {
      if (token && user) auth.storeToken(token, user)
      return is_new_user
        ? { to: '/account-created', notice: 'Account created successfully!' }
        : { to: knownTo, notice: 'Signed in successfully.' }
    })
    if (!moved) clearGoogleQuery(router)
  }

  function fail(reported: string): void {
    const message = reported || failedText
    clearGoogleQuery(router)
    onFailure?.(message)
    notify('negative', message, { timeout: 5000 })
  }

  return async function continueWithGoogle(): Promise<void> {
    noteVisit('google')
    if (!isNativeApp()) {
      rememberWantedPath()
      window.location.assign(`${oauthOrigin()}/auth/google?return_to=${from}`)
      return
    }
    busy.value = true
    await startGoogleAuth(from, (answer) => void succeed(answer), fail)
    busy.value = false
  }
}
