/** Runs it once the next frame has been painted, or at once where nobody sees the page: there are no frames then. */
export function afterPaint(run: () => void): void {
  if (document.hidden) setTimeout(run)
  else requestAnimationFrame(() => setTimeout(run))
}
