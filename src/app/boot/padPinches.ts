/** What Safari on a Mac tells of a pinch on a pad. `scale` begins at 1 and grows as the fingers part. */
interface PinchEvent extends UIEvent {
  scale: number
  clientX: number
  clientY: number
}

/**
 * Passes on a pinch on a pad as other browsers tell of it, by Ctrl and wheel, which is what charts zoom by. The page is
 * zoomed only where nothing else is.
 */
export function padPinchesBoot(): void {
  // Touch screens send these events too, beside those of the fingers, which charts follow already.
  if ('ontouchstart' in window) return
  let scale = 1
  const passOn = (event: Event) => {
    const { target, scale: present, clientX, clientY } = event as PinchEvent
    const deltaY = -100 * Math.log(present / scale)
    scale = present
    const turn = new WheelEvent('wheel', { bubbles: true, cancelable: true, ctrlKey: true, deltaY, clientX, clientY })
    if (!target?.dispatchEvent(turn)) event.preventDefault()
  }
  document.addEventListener('gesturestart', () => (scale = 1))
  document.addEventListener('gesturechange', passOn)
}
