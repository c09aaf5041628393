import type { Router } from 'vue-router'
import { TOKEN_KEY } from '@/app/sessionToken'
import { signedOutElsewhere } from '@/auth/departure'
import { endSession } from '@/shared/loads/sessionGuard'
import { useAuthStore } from '@/stores/authStore'

/**
 * Follows what other tabs do to the session, which all tabs share, so that none goes on showing data of somebody who
 * has left.
 */
export function tabsBoot(router: Router): void {
  const auth = useAuthStore()

  function leave(user = auth.user): void {
    const state = signedOutElsewhere(user, router.currentRoute.value.fullPath)
    auth.clearToken()
    void router.push({ path: '/login', state })
  }

  /**
   * Asks the service whose session a renewed token belongs to. The stored user may be wrong: another page may have
   * written its own one back beside somebody else's token.
   */
  async function renew(): Promise<void> {
    const shown = auth.user
    if (!shown.id) return auth.loadFromLocalStorage()
    await auth.ensureServerSessionValid()
    if (!auth.isUserLoggedIn) leave(shown)
    else if (String(auth.user.id) !== String(shown.id)) window.location.reload()
    else auth.loadFromLocalStorage()
  }

  function follow(): void {
    const session = auth.storedSessionState()
    if (session === 'ended') leave()
    if (session === 'renewed') void renew()
    if (session === 'taken over') {
      // The page shows one person's data, while its requests would go out as the other person. What is unsaved ends with
      // the session: otherwise the browser would ask about it, and a no would keep the page.
      endSession()
      window.location.reload()
    }
  }

  // A sign-in stores several entries, the token last. Each is told of, and would load the page once more. An emptied
  // storage is told of without a key.
  window.addEventListener('storage', ({ key }) => {
    if (key === TOKEN_KEY || key === null) follow()
  })
  // After a visit to another site, the browser may bring the page back just as it was left.
  window.addEventListener('pageshow', follow)
}
