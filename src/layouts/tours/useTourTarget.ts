import { tryOnScopeDispose, useEventListener, useResizeObserver } from '@vueuse/core'
import { nextTick, shallowRef, type Ref } from 'vue'
import { placeCard, spotlightRound, type Box } from './placeCard'
import type { TourStep } from './tourCatalogue'

/**
 * How often a step's element is looked for again, and after how many milliseconds. That makes about four seconds for a
 * screen that is still loading.
 */
const RETRIES = 50
const RETRY_PAUSE = 80

function shownElement(target: string): Element | null {
  const element = document.querySelector(`[data-tour="${target}"]`)
  if (!element) return null
  const { width, height } = element.getBoundingClientRect()
  const { display, visibility, opacity } = getComputedStyle(element)
  const isHidden = (width === 0 && height === 0) || display === 'none' || visibility === 'hidden' || opacity === '0'
  return isHidden ? null : element
}

/**
 * Finds the element that a step shows, keeps the spotlight on it while the page moves, and places the card beside it.
 * `onMissing` is called when the element does not show up.
 */
export function useTourTarget(
  step: () => TourStep | null,
  card: Ref<HTMLElement | null>,
  { onPlaced, onMissing }: { onPlaced: () => void; onMissing: () => void },
) {
  const spotlight = shallowRef<Box | null>(null)
  const cardPlace = shallowRef<{ left: number; top: number } | null>(null)
  let element: Element | null = null
  let retries = 0
  let retry: ReturnType<typeof setTimeout> | undefined
  let frame = 0

  function find(): void {
    clearTimeout(retry)
    const wanted = step()
    if (!wanted) return
    element = shownElement(wanted.target)
    if (element) {
      retries = 0
      element.scrollIntoView({ block: 'center', inline: 'nearest' })
      requestUpdate()
      return
    }
    retries += 1
    if (retries <= RETRIES) {
      retry = setTimeout(find, RETRY_PAUSE)
      return
    }
    retries = 0
    onMissing()
  }

  async function measure(shown: Element): Promise<void> {
    spotlight.value = spotlightRound(shown.getBoundingClientRect())
    await nextTick()
    const wanted = step()
    if (!card.value || !wanted || element !== shown) return
    const size = { width: card.value.offsetWidth, height: card.value.offsetHeight }
    const area = { width: window.innerWidth, height: window.innerHeight }
    cardPlace.value = placeCard(shown.getBoundingClientRect(), size, area, wanted.placement)
    await nextTick()
    if (element === shown) onPlaced()
  }

  /** Measures the element once before the page is drawn again, however often the page moves until then. */
  function requestUpdate(): void {
    if (!step() || frame) return
    frame = requestAnimationFrame(() => {
      frame = 0
      if (element?.isConnected) void measure(element)
      else find()
    })
  }

  function forget(): void {
    clearTimeout(retry)
    cancelAnimationFrame(frame)
    frame = 0
    retries = 0
    element = null
    spotlight.value = null
    cardPlace.value = null
  }

  useEventListener(window, 'resize', requestUpdate)
  useEventListener(window, 'scroll', requestUpdate, { capture: true, passive: true })
  // Content that loads above the element pushes it down without a scroll.
  useResizeObserver(document.body, requestUpdate)
  tryOnScopeDispose(forget)

  return {
    spotlight,
    cardPlace,
    /** Begins anew with the present step. */
    show: () => {
      forget()
      find()
    },
  }
}
