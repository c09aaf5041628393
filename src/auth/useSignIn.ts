import { computed, watch } from 'vue'
import { useRouter } from 'vue-router'
import { isClientPath } from '@/shared/outside/clientPath'
import { notify, passingNotice } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { leftBy } from './departure'

/** What a road to a session asks for at its end. Without `to`, the person returns to where they came from. */
export interface Arrival {
  to?: string
  notice?: string
}

/** Each road moves by itself at its end. While one is under way, the screens' own watch leaves the move to it. */
let roadsUnderWay = 0

export function useSignIn() {
  const auth = useAuthStore()
  const router = useRouter()

  function wantedPath(): string {
    const left = leftBy(auth.user, router)
    const candidates = [router.currentRoute.value.query.redirect, left, auth.getRedirectPath()]
    return candidates.find(isClientPath) ?? '/dashboard'
  }

  /** The one way out of the sign-in screens. */
  async function arrive(to = wantedPath(), { replace = false } = {}): Promise<void> {
    auth.clearRedirectPath()
    await (replace ? router.replace(to) : router.push(to))
  }

  let takeBack: (() => void) | undefined
  /** Says that a road has failed, until the next one begins: it would stand over the page that this one leads to. */
  function complain(text: string, options?: Parameters<typeof passingNotice>[2]): void {
    takeBack = passingNotice('negative', text, options)
  }

  /** Runs a road and, when it has led to a session, greets the person and moves. Tells whether it has. */
  async function signInBy(road: () => Promise<Arrival | void> | Arrival | void): Promise<boolean> {
    roadsUnderWay += 1
    takeBack?.()
    try {
      const arrival = (await road()) ?? {}
      if (!auth.isUserLoggedIn) return false
      if (arrival.notice) notify('positive', arrival.notice, { timeout: 2000 })
      void auth.showMobileLoginNotification()
      await arrive(arrival.to)
      return true
    } finally {
      roadsUnderWay -= 1
    }
  }

  /** Keeps the page that sent the person here while another site signs them in. */
  function rememberWantedPath(): void {
    auth.setRedirectPath(wantedPath())
  }

  return { arrive, signInBy, complain, rememberWantedPath }
}

/**
 * For the screens that hold a form. Somebody who signs in here keeps seeing the form until the next screen is there;
 * a session that comes by another way, such as another tab, moves on as well.
 */
export function useSignInScreen() {
  const auth = useAuthStore()
  const { arrive } = useSignIn()
  auth.loadFromLocalStorage()
  const cameSignedIn = auth.isUserLoggedIn
  watch(
    () => auth.isUserLoggedIn,
    (signedIn) => {
      if (signedIn && !roadsUnderWay) void arrive()
    },
  )
  return { alreadySignedIn: computed(() => cameSignedIn && auth.isUserLoggedIn) }
}
