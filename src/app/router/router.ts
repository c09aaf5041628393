import {
  createRouter,
  createWebHistory,
  loadRouteLocation,
  parseQuery,
  stringifyQuery,
  type Router,
  type RouterHistory,
  type RouterScrollBehavior,
} from 'vue-router'
import { withoutSecrets } from '@/shared/page/secrets'
import { useActivityStore } from '@/stores/activityStore'
import { useAuthStore } from '@/stores/authStore'
import { TOKEN_KEY } from '../sessionToken'
import { globalGuard, isProtected } from './guards'
import { routes } from './routes'
import { addStaffRoutes, isStaffPath } from './staffRoutes'
import { titleOf } from './titles'

/** A dialog that opens over a page changes only the hash, and leaves the page where it is. */
const scrollBehavior: RouterScrollBehavior = (to, from) =>
  to.path === from.path && to.hash !== from.hash ? false : { left: 0, top: 0 }

export function createAppRouter(history: RouterHistory = createWebHistory()) {
  const router = createRouter({ history, routes, scrollBehavior })
  router.beforeEach(globalGuard)
  router.beforeEach(async ({ path, query, hash, fullPath, matched }) => {
    if (!isStaffPath(path)) return true
    await addStaffRoutes(router)
    // The staff's routes may also have come while the service checked the session.
    if (router.resolve(fullPath).matched.at(-1)?.path === matched.at(-1)?.path) return true
    // Who goes back or forward stands at the entry already: another one would cut off those after it.
    return { path, query, hash, replace: router.resolve(history.location).fullPath === fullPath }
  })
  router.afterEach((to, from, failure) => {
    if (failure) return
    // A screen may have named itself, and stays when only the query changes.
    if (to.path !== from.path || !from.matched.length) {
      const title = titleOf(to)
      useAuthStore().setBreadcrumb([{ title }])
      document.title = title
    }
    useActivityStore().track('page_view', withoutSecrets(to.fullPath), {
      referrer: from.matched.length ? withoutSecrets(from.fullPath) : null,
      query: Object.keys(to.query).length ? parseQuery(withoutSecrets(`?${stringifyQuery(to.query)}`)) : null,
    })
  })
  return router
}

/**
 * Asks for the code of the address's screen while the client starts and the service checks the session. Only the guards
 * decide what is shown; what fails here is asked for again by the move itself.
 */
export function askForFirstScreen(router: Router): void {
  const { path } = router.resolve(router.options.history.location)
  const leadsToSignIn = !localStorage.getItem(TOKEN_KEY) && (path === '/' || isProtected(path))
  const wanted = leadsToSignIn ? '/login' : path
  const routesAdded = isStaffPath(wanted) ? addStaffRoutes(router) : Promise.resolve()
  routesAdded.then(() => loadRouteLocation(router.resolve(wanted))).catch(() => undefined)
}
