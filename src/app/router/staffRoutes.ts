import type { Router } from 'vue-router'
import { adminsOnly } from './guards'
import { record } from './routes'

const ROOT = '/admin'

export const isStaffPath = (path: string) => /^\/admin(\/|$)/i.test(path)

/** Most people never go there, so the routes are made once somebody may. */
export async function addStaffRoutes(router: Router): Promise<void> {
  const { staffScreens } = await import('./staffScreens')
  if (router.getRoutes().some((route) => route.path === ROOT)) return
  router.addRoute('frame', { path: ROOT, beforeEnter: adminsOnly, children: staffScreens.map(record) })
}
