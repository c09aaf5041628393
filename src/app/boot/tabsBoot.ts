import type { Router } from 'vue-router'
import { signedOutElsewhere } from '@/auth/departure'
import { useAuthStore } from '@/stores/authStore'

/** All tabs share one session, and none goes on showing what belongs to somebody who has left. */
export function tabsBoot(router: Router): void {
  const auth = useAuthStore()

  function leave(user = auth.user): void {
    const state = signedOutElsewhere(user, router.currentRoute.value.fullPath)
    auth.clearToken()
    void router.push({ path: '/login', state })
  }

  /** A page may have written its own person back beside a token that is somebody else's: the service knows whose it is. */
  async function renew(): Promise<void> {
    const shown = auth.user
    if (!shown.id) return auth.loadFromLocalStorage()
    await auth.ensureServerSessionValid()
    if (!auth.isUserLoggedIn) leave(shown)
    else if (String(auth.user.id) !== String(shown.id)) window.location.reload()
    else auth.loadFromLocalStorage()
  }

  function follow(): void {
    const beside = auth.sessionBeside()
    if (beside === 'ended') leave()
    if (beside === 'renewed') void renew()
    // What is shown here belongs to one person, while requests would go out as the other.
    if (beside === 'taken over') window.location.reload()
  }

  window.addEventListener('storage', follow)
  // Back from another site, a page may be as it was left.
  window.addEventListener('pageshow', follow)
}
