import { useIntersectionObserver } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'
import { usePrinting } from './usePrinting'

const STEP = 100

/**
 * Draws a long list only as far as it has been scrolled, so that opening and refreshing it stay quick. The printer gets
 * all of it.
 */
export function useReachedRows<Row>(rows: () => readonly Row[], end: Readonly<Ref<HTMLElement | null>>) {
  const reached = ref(STEP)
  const isPrinting = usePrinting()
  useIntersectionObserver(
    end,
    ([last]) => {
      if (last?.isIntersecting) reached.value += STEP
    },
    { rootMargin: '1000px' },
  )
  return {
    shown: computed(() => rows().slice(0, isPrinting.value ? Infinity : reached.value)),
    restart: () => (reached.value = STEP),
  }
}
