import type { Router } from 'vue-router'
import { signedOutElsewhere } from '@/auth/departure'
import { useAuthStore } from '@/stores/authStore'

/** All tabs share one session, and none goes on showing what belongs to somebody who has left. */
export function tabsBoot(router: Router): void {
  const auth = useAuthStore()

  function leave(): void {
    const state = signedOutElsewhere(auth.user, router.currentRoute.value.fullPath)
    auth.clearToken()
    void router.push({ path: '/login', state })
  }

  function follow(): void {
    const beside = auth.sessionBeside()
    if (beside === 'ended') leave()
    if (beside === 'renewed') auth.loadFromLocalStorage()
    // What is shown here belongs to one person, while requests would go out as the other.
    if (beside === 'taken over') window.location.reload()
  }

  window.addEventListener('storage', follow)
  // Back from another site, a page may be as it was left.
  window.addEventListener('pageshow', follow)
}
