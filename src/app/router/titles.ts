import type { RouteLocationNormalized } from 'vue-router'

const DEFAULT_TITLE = 'Dashboard'

/** Builds a title around the route's id, such as "Bot #12". */
export const numbered =
  (before: string, after = '') =>
  (route: RouteLocationNormalized) =>
    `${before}${String(route.params.id ?? '')}${after}`

/** Returns the page's title, which is that of the deepest matched route that has one. */
export function titleOf(route: RouteLocationNormalized): string {
  const title = route.matched
    .map((record) => record.meta.breadcrumbTitle)
    .reverse()
    .find(Boolean)
  if (typeof title === 'function') return title(route)
  return title?.trim() ? title : DEFAULT_TITLE
}
