import type { App } from 'vue'
import { START_LOCATION, type Router } from 'vue-router'
import { SESSION_ENDED } from '@/auth/departure'
import { useAuthStore } from '@/stores/authStore'
import { REDIRECT_KEY, api, baseAddress, csrfAddress, handleSignedOut, http } from '../http'

/** Makes both HTTP clients carry the session, and a 401 end it. */
export function httpBoot(app: App, router: Router): void {
  Object.assign(app.config.globalProperties, { $axios: http, $api: api })
  window.addEventListener('api-url-changed', () => {
    api.defaults.baseURL = baseAddress()
    console.info('[HTTP] Base URL updated to:', api.defaults.baseURL)
  })

  const location = () => {
    const route = router.currentRoute.value
    return route === START_LOCATION ? window.location.pathname : route.fullPath
  }
  const signOut = (returnTo: string) => {
    localStorage.setItem(REDIRECT_KEY, returnTo)
    useAuthStore().clearToken()
    void router.push({ path: '/login', query: { redirect: returnTo }, state: SESSION_ENDED })
  }
  handleSignedOut({ location, signOut })
  // The first screen doesn't need the cookies: whoever sends something before they are there asks for them itself.
  const askForCookies = () => void setTimeout(() => http.get(csrfAddress()).catch(() => undefined))
  router.isReady().then(askForCookies, askForCookies)
}
