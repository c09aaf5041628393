/** Smooth scrolling, unless the user has asked the system for less motion. */
export const scrollBehavior = (): ScrollBehavior =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth'

/**
 * Scrolls `box`, and nothing around it, just as far as `part` needs to be seen. With `scrollIntoView`, the Tab key would go
 * on from there in some browsers, past the page's first links.
 */
export function revealIn(box: Element, part: Element): void {
  const isHidden = part.getClientRects().length === 0
  if (isHidden) return
  const seen = box.getBoundingClientRect()
  const { top, bottom } = part.getBoundingClientRect()
  if (top < seen.top) box.scrollTop -= seen.top - top
  else if (bottom > seen.bottom) box.scrollTop += bottom - seen.bottom
}
