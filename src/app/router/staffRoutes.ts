import type { Router } from 'vue-router'
import { adminsOnly } from './guards'
import { record } from './routes'

const ROOT = '/admin'

/** Most people never go there, so the routes are made once somebody does. */
export async function addStaffRoutes(router: Router, path: string): Promise<void> {
  const isWanted = /^\/admin(\/|$)/i.test(path)
  if (!isWanted || router.getRoutes().some((route) => route.path === ROOT)) return
  const { staffScreens } = await import('./staffScreens')
  router.addRoute('frame', { path: ROOT, beforeEnter: adminsOnly, children: staffScreens.map(record) })
}
