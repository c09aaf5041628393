import type { RouteLocationNormalized } from 'vue-router'

const KEY = 'tradeViewPreviousRoute'

/**
 * Remembers which page a person came from, also over a reload. The page that the browser opens first has none before
 * it.
 */
export function rememberPrevious(_: RouteLocationNormalized, from: RouteLocationNormalized): void {
  if (from.matched.length) sessionStorage.setItem(KEY, from.path)
}

export function previousPath(current: string): string | null {
  const path = sessionStorage.getItem(KEY)
  return path === current ? null : path
}
