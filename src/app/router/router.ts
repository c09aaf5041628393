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

/**
 * Opens a new screen at its top. A dialog that opens over a page changes only the hash, and leaves the page where it
 * is.
 */
const scrollBehavior: RouterScrollBehavior = (to, from) =>
  to.path === from.path && to.hash !== from.hash ? false : { left: 0, top: 0 }

export function createAppRouter(history: RouterHistory = createWebHistory()) {
  const router = createRouter({ history, routes, scrollBehavior })
  router.beforeEach(globalGuard)
  router.beforeEach(async ({ path, query, hash, fullPath, matched }) => {
    if (!isStaffPath(path)) return true
    await addStaffRoutes(router)
    // If the staff's routes were there when this move began, it leads to its screen already. They may also have come
    // since then, while the service checked the session: then the move has to begin anew.
    if (router.resolve(fullPath).matched.at(-1)?.path === matched.at(-1)?.path) return true
    // Somebody who goes back or forward is at this history entry already: a new one would cut off the entries after it.
    return { path, query, hash, replace: router.resolve(history.location).fullPath === fullPath }
  })
  router.afterEach((to, from, failure) => {
    if (failure) return
    // The screen may have set its own title, and it stays the same screen when only the query changes.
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
 * Loads the code of the first screen while the client starts and the service checks the session. Only the guards decide
 * what is shown. If this fails, opening the screen loads its code again.
 */
export function askForFirstScreen(router: Router): void {
  const { path } = router.resolve(router.options.history.location)
  const leadsToSignIn = !localStorage.getItem(TOKEN_KEY) && (path === '/' || isProtected(path))
  const wanted = leadsToSignIn ? '/login' : path
  const routesAdded = isStaffPath(wanted) ? addStaffRoutes(router) : Promise.resolve()
  routesAdded.then(() => loadRouteLocation(router.resolve(wanted))).catch(() => undefined)
}
