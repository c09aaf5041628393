import { computed, watch } from 'vue'
import { useRouter } from 'vue-router'
import { isClientPath } from '@/shared/outside/clientPath'
import { notify, passingNotice } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { leftBy } from './departure'

/**
 * How a sign-in ends: where the person goes and what a notice says. Without `to`, they return to where they came from.
 */
export interface Arrival {
  to?: string
  notice?: string
}

/**
 * How many sign-ins are under way. Each moves to the next screen by itself, so the screens' own watch does nothing
 * meanwhile.
 */
let signInsUnderWay = 0

export function useSignIn() {
  const auth = useAuthStore()
  const router = useRouter()

  function wantedPath(): string {
    const left = leftBy(auth.user, router)
    const candidates = [router.currentRoute.value.query.redirect, left, auth.getRedirectPath()]
    return candidates.find(isClientPath) ?? '/dashboard'
  }

  /**
   * Leaves the sign-in screens, by default for the page that the person wanted. That page takes their place in the
   * history: who went back to them would be sent here again, and could leave neither the site nor the phone app.
   */
  async function arrive(to = wantedPath()): Promise<void> {
    auth.clearRedirectPath()
    await router.replace(to)
  }

  let takeBack: (() => void) | undefined
  /**
   * Says that a sign-in has failed. The notice goes when the next try begins, or it would stand over the page that
   * follows.
   */
  function complain(text: string, options?: Parameters<typeof passingNotice>[2]): void {
    takeBack = passingNotice('negative', text, options)
  }

  /** Signs in by `method`. If that has led to a session, greets the person and moves on. Tells whether it has. */
  async function signInBy(method: () => Promise<Arrival | void> | Arrival | void): Promise<boolean> {
    signInsUnderWay += 1
    takeBack?.()
    try {
      const arrival = (await method()) ?? {}
      if (!auth.isUserLoggedIn) return false
      if (arrival.notice) notify('positive', arrival.notice, { timeout: 2000 })
      void auth.showMobileLoginNotification()
      await arrive(arrival.to)
      return true
    } finally {
      signInsUnderWay -= 1
    }
  }

  /** Saves the page that sent the person here, while another site signs them in. */
  function rememberWantedPath(): void {
    auth.setRedirectPath(wantedPath())
  }

  return { arrive, signInBy, complain, rememberWantedPath }
}

/**
 * For the screens that hold a sign-in form. Tells whether somebody was signed in already when the screen opened: who
 * signs in here keeps seeing the form until the next screen is there. A session that comes by another way, such as
 * another tab, moves on as well.
 */
export function useSignInScreen() {
  const auth = useAuthStore()
  const { arrive } = useSignIn()
  auth.loadFromLocalStorage()
  const cameSignedIn = auth.isUserLoggedIn
  watch(
    () => auth.isUserLoggedIn,
    (signedIn) => {
      if (signedIn && !signInsUnderWay) void arrive()
    },
  )
  return { alreadySignedIn: computed(() => cameSignedIn && auth.isUserLoggedIn) }
}
