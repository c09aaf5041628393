import { START_LOCATION, type Router } from 'vue-router'
import { SESSION_ENDED } from '@/auth/departure'
import { useAuthStore } from '@/stores/authStore'
import { REDIRECT_KEY, getCsrfCookie, handleSignedOut, hasCsrfCookie } from '../http'

/** Sets what an answer with status 401 does to the page, and asks for the cookies that requests need. */
export function httpBoot(router: Router): void {
  const location = () => {
    const route = router.currentRoute.value
    return route === START_LOCATION ? window.location.pathname : route.fullPath
  }
  const signOut = (returnTo: string) => {
    localStorage.setItem(REDIRECT_KEY, returnTo)
    const auth = useAuthStore()
    auth.clearToken()
    const state = auth.wasSignedIn() ? SESSION_ENDED : undefined
    void router.push({ path: '/login', query: { redirect: returnTo }, state })
  }
  handleSignedOut({ location, signOut })
  const askLater = () => void setTimeout(askForCookies)
  router.isReady().then(askLater, askLater)
}

/**
 * Asks for the anti-forgery cookies after the first screen has opened, which doesn't need them. Whoever sends something
 * earlier asks for them itself.
 */
function askForCookies(): void {
  if (hasCsrfCookie()) return
  getCsrfCookie().catch(() => undefined)
}
