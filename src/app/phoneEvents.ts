import type { Router } from 'vue-router'
import { listenForLoginNotificationActions } from './loginNotification'
import { isGoogleReturnAwaited } from './googleReturn'

/** Returns the query of a link that brings the result of a Google sign-in, and undefined for any other link. */
function googleReturnQuery(address: string): Record<string, string> | undefined {
  if (!URL.canParse(address)) return undefined
  const query = Object.fromEntries(new URL(address).searchParams)
  return query.google_exchange || query.google_error ? query : undefined
}

/** Closes the in-app browser, which may still lie over the app after a Google return. */
async function closeBrowser(): Promise<void> {
  try {
    const { Browser } = await import('@capacitor/browser')
    await Browser.close()
  } catch {
    // No browser is open.
  }
}

/** Follows links and notification taps that open the phone app. Returns a function that stops this. */
export async function listenForPhoneEvents(router: Router): Promise<() => void> {
  const { App } = await import('@capacitor/app')
  const links = await App.addListener('appUrlOpen', ({ url }) => {
    const query = googleReturnQuery(url)
    if (!query || isGoogleReturnAwaited()) return
    void closeBrowser()
    void router.push({ path: '/login', query })
  })
  const stopActions = await listenForLoginNotificationActions(router)
  return () => {
    void links.remove()
    stopActions()
  }
}
