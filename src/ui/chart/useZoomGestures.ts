import { useEventListener } from '@vueuse/core'

const beforeTheChart = { capture: true, passive: false }

/**
 * Shares the wheel and fingers between a chart that can be zoomed and the page. Two fingers belong to the chart alone,
 * and so do Ctrl and wheel, which is also how browsers tell of a pinch on a pad. Everything else scrolls the page.
 *
 * The chart library asks the browser to hold the page still far more often, from passive listeners: browsers refuse this
 * and log an error each time.
 */
export function useZoomGestures(chart: () => HTMLElement | null): void {
  useEventListener(
    chart,
    'wheel',
    (event) => {
      if (event.ctrlKey) decide(event, true)
      else event.stopPropagation()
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
