import type { NavigationGuard, RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import { NO_DEPARTURE, SESSION_ENDED } from '@/auth/departure'
import { isClientPath } from '@/shared/outside/clientPath'
import { endVisit } from '@/shared/outside/ownVisits'
import { whenOpened } from '@/shared/page/pageSight'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { usePlanStore } from '@/stores/planStore'
import { forgetUserData } from '@/stores/userData'

const PROTECTED = [
  '/admin',
  '/dashboard',
  '/market',
  '/bots',
  '/trades',
  '/documentation',
  '/profile',
  '/account',
  '/beta/plans-upgrade',
]

export const isProtected = (path: string) =>
  PROTECTED.some((prefix) => path === prefix || path.startsWith(`${prefix}/`))

const textIn = (query: unknown) => (typeof query === 'string' ? query : '')

/**
 * Returns the address as the route table writes it. The router accepts "/Login/" for "/login", but code that compares
 * addresses doesn't.
 */
function asInTable({ path, matched }: RouteLocationNormalized): string {
  const given = path.replace(/\/+$/, '').split('/')
  const written = matched.at(-1)?.path.replace(/\/$/, '').split('/')
  if (written?.length !== given.length) return given.join('/') || '/'
  return written.map((part, index) => (part.startsWith(':') ? given[index] : part)).join('/') || '/'
}

/** Finds the screen for somebody who returns from another site, which tells its result in the query. */
function forwarded({ path, query }: RouteLocationNormalized): RouteLocationRaw | undefined {
  if ((textIn(query.google_exchange) || textIn(query.google_error)) && path !== '/google/complete') {
    return { path: '/google/complete', query }
  }
  const refusal = textIn(query.upstox_error)
  if (!refusal && query.upstox_success !== '1') return undefined
  const isOwn = endVisit('broker')
  if (isOwn && refusal) notify('negative', `Authorisation failed: ${refusal}`)
  else if (isOwn) notify('positive', 'Account authorised successfully')
  return { path: '/dashboard', query: {}, replace: true }
}

async function signInByTelegram({ path, query }: RouteLocationNormalized): Promise<RouteLocationRaw | undefined> {
  const token = textIn(query.telegram_token)
  if (!token || (path !== '/login' && path !== '/signup')) return undefined
  const auth = useAuthStore()
  // An expired session ends here, so that the link's question doesn't speak of it as the present one.
  await auth.ensureServerSessionValid()
  if (!(await auth.loginWithTelegramToken(token))) return undefined
  const wanted = textIn(query.redirect)
  return isClientPath(wanted) ? wanted : '/dashboard'
}

/** Runs before every move: brings the session up to date, then decides whether the user may go there. */
export const globalGuard: NavigationGuard = async (to) => {
  const path = asInTable(to)
  if (path !== to.path) return { path, query: to.query, hash: to.hash, replace: true }

  const auth = useAuthStore()
  auth.loadFromLocalStorage()

  const elsewhere = (await signInByTelegram(to)) ?? forwarded(to)
  if (elsewhere) return elsewhere

  if (to.path === '/logout') {
    await whenOpened()
    auth.performLogout()
    return { path: '/login', replace: true, state: NO_DEPARTURE }
  }
  const state = auth.isUserLoggedIn ? SESSION_ENDED : undefined
  await auth.ensureServerSessionValid()

  if (!auth.isUserLoggedIn) {
    if (isProtected(to.path)) return { path: '/login', query: { redirect: to.fullPath }, state }
    // Some data outlives a sign-out and waits for its owner. A visitor who opens a screen in the frame must not see it.
    if (to.matched.some(({ name }) => name === 'frame')) forgetUserData('other-user')
    return to.path === '/' ? '/login' : true
  }
  // Somebody who goes back to a sign-in stands at its history entry: with a new one, "back" would lead here for ever.
  if (to.path === '/login' || to.path === '/signup') return { path: '/dashboard', replace: true }
  if (to.path.startsWith('/admin') && !mayOpenStaffArea()) return { path: '/access-denied', replace: true }
  return true
}

function mayOpenStaffArea(): boolean {
  const auth = useAuthStore()
  return auth.isAdmin || auth.isImpersonating
}

export const adminsOnly: NavigationGuard = async () => {
  await useAuthStore().ensureServerSessionValid()
  return mayOpenStaffArea() || { path: '/access-denied', replace: true }
}

/**
 * Lets those through whose plan includes live trading. Right after a reload the plan isn't loaded yet, and the
 * dashboard opens instead.
 */
export const liveTradersOnly: NavigationGuard = async () => {
  await useAuthStore().ensureServerSessionValid()
  return usePlanStore().canToggleLive || { path: '/dashboard', replace: true }
}
