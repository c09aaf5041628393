import type { Component } from 'vue'
import type { NavigationGuard, RouteLocationNormalized, RouteRecordRaw } from 'vue-router'
import { blankScreens, mainScreens, outerScreens } from './screens'

declare module 'vue-router' {
  interface RouteMeta {
    /** The page's title. A route without one is titled "Dashboard". */
    breadcrumbTitle?: string | ((route: RouteLocationNormalized) => string)
    /** Whether bot and trade views use the service's enterprise resources. */
    enterprise?: boolean
    /** Whether bot views and logs use the staff's calls. */
    admin?: boolean
    /** A name shared by routes that show the same screen, which stays as it is when one follows the other. */
    screen?: string
  }
}

export interface Screen {
  path: string
  title?: string | ((route: RouteLocationNormalized) => string)
  props?: boolean | ((route: RouteLocationNormalized) => Record<string, unknown>)
  enterprise?: boolean
  admin?: boolean
  screen?: string
  load: () => Promise<Component>
  guard?: NavigationGuard
}

const blank = () => import('@/layouts/BlankPageLayout.vue')
const main = () => import('@/layouts/MainLayout.vue')

export function record({ path, title, load, props, guard, enterprise, admin, screen }: Screen): RouteRecordRaw {
  return {
    path,
    component: load,
    ...(props && { props }),
    ...(guard && { beforeEnter: guard }),
    meta: {
      ...(title && { breadcrumbTitle: title }),
      ...(enterprise && { enterprise }),
      ...(admin && { admin }),
      ...(screen && { screen }),
    },
  }
}

const framedBlank = (child: RouteRecordRaw): RouteRecordRaw => ({
  path: child.path,
  component: blank,
  children: [{ ...child, path: '' }],
})

const dashboard = () => import('@/features/home/IndexPage.vue')

/**
 * The route table. Every signed-in screen is a child of "/dashboard", so that the frame stays mounted between them. A
 * fixed segment wins over a parameter, whatever the order.
 */
export const routes: RouteRecordRaw[] = [
  ...blankScreens.map(record).map(framedBlank),
  {
    path: '/',
    component: main,
    children: [{ path: '', component: dashboard, meta: { breadcrumbTitle: 'Dashboard' } }],
  },
  {
    path: '/dashboard',
    name: 'frame',
    component: main,
    children: [
      { path: '', name: 'dashboard', component: dashboard, meta: { breadcrumbTitle: 'Dashboard' } },
      { path: 'new', redirect: '/dashboard' },
      ...mainScreens.map(record),
    ],
  },
  // Links to the client from outside it, as those that invite people, name its paths below "/app".
  { path: '/app/:catchAll(.*)*', redirect: ({ path }) => path.slice('/app'.length) || '/' },
  ...outerScreens.map(record),
]
