import type { RouteLocationNormalized } from 'vue-router'

const DEFAULT_TITLE = 'Dashboard'

/** A title that ends in the route's id, such as "Bot #12". */
export const numbered =
  (before: string, after = '') =>
  (route: RouteLocationNormalized) =>
    `${before}${String(route.params.id ?? '')}${after}`

/** The deepest matched route that has a title names the page. */
export function titleOf(route: RouteLocationNormalized): string {
  const title = route.matched
    .map((record) => record.meta.breadcrumbTitle)
    .reverse()
    .find(Boolean)
  if (typeof title === 'function') return title(route)
  return title?.trim() ? title : DEFAULT_TITLE
}
