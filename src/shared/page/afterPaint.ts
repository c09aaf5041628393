/** Runs a function after the next frame was painted. A hidden page paints no frames: the function then runs at once. */
export function afterPaint(run: () => void): void {
  if (document.hidden) setTimeout(run)
  else requestAnimationFrame(() => setTimeout(run))
}
