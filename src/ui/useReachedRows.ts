import { useEventListener, useIntersectionObserver } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'

const STEP = 100

/**
 * Draws a long list only as far as it has been scrolled, so that opening and refreshing it stay quick. The printer gets
 * all of it.
 */
export function useReachedRows<Row>(rows: () => readonly Row[], end: Readonly<Ref<HTMLElement | null>>) {
  const reached = ref(STEP)
  useIntersectionObserver(
    end,
    ([last]) => {
      if (last?.isIntersecting) reached.value += STEP
    },
    { rootMargin: '1000px' },
  )
  useEventListener(window, 'beforeprint', () => (reached.value = Infinity))
  return { shown: computed(() => rows().slice(0, reached.value)), restart: () => (reached.value = STEP) }
}
