import type { Router } from 'vue-router'
import { adminsOnly } from './guards'
import { record } from './routes'

const ROOT = '/admin'

export const isStaffPath = (path: string) => /^\/admin(\/|$)/i.test(path)

/**
 * Adds the routes of the staff's screens, unless they are there. They load on first use, since most people never go
 * there.
 */
export async function addStaffRoutes(router: Router): Promise<void> {
  const { staffScreens } = await import('./staffScreens')
  if (router.getRoutes().some((route) => route.path === ROOT)) return
  router.addRoute('frame', { path: ROOT, beforeEnter: adminsOnly, children: staffScreens.map(record) })
}
