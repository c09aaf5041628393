import { useEventListener } from '@vueuse/core'

const beforeTheChart = { capture: true, passive: false }

/**
 * How far, in pixels, the wheel turns before the chart hears of it. The chart library zooms by a tenth or more at each
 * event, while a pinch on a pad sends dozens of small ones.
 */
const LEAST_TURN = 10

/**
 * Shares the wheel and fingers between a chart that can be zoomed and the page. Two fingers belong to the chart alone,
 * and so do Ctrl and wheel, which is also how browsers tell of a pinch on a pad. Everything else scrolls the page.
 *
 * The chart library asks the browser to hold the page still far more often, from passive listeners: browsers refuse this
 * and log an error each time.
 */
export function useZoomGestures(chart: () => HTMLElement | null): void {
  let turned = 0
  useEventListener(
    chart,
    'wheel',
    (event) => {
      if (!event.ctrlKey) return event.stopPropagation()
      decide(event, true)
      turned += event.deltaY
      if (Math.abs(turned) < LEAST_TURN) event.stopPropagation()
      else turned = 0
    },
    beforeTheChart,
  )
  useEventListener(
    chart,
    ['touchstart', 'touchmove'],
    (event) => decide(event, event.touches.length > 1),
    beforeTheChart,
  )
}

/** Decides whether the page stays still. What the chart library asks for later changes nothing. */
function decide(event: Event, holdsPage: boolean): void {
  // A page that is already scrolling can't be stopped any more.
  if (holdsPage && event.cancelable) event.preventDefault()
  event.preventDefault = () => {}
}
