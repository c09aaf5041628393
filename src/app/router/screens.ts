import type { Screen } from './routes'

/** Sign-in and full-screen routes, without the frame. */
export const blankScreens: Screen[] = [
  { path: '/login', load: () => import('@/auth/LoginPage.vue') },
  { path: '/logout', load: () => import('@/auth/LoginPage.vue') },
]

export const mainScreens: Screen[] = []

/** Below "/admin": open to administrators, and to them while they act as a user. */
export const staffScreens: Screen[] = []

/** Outside all layouts. */
export const outerScreens: Screen[] = [
  { path: '/access-denied', title: 'Access Denied', load: () => import('@/layouts/errors/ErrorAccessDenied.vue') },
  { path: '/:catchAll(.*)*', title: 'Not Found', load: () => import('@/layouts/errors/ErrorNotFound.vue') },
]
