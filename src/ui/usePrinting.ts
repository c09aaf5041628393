import { createSharedComposable, useEventListener } from '@vueuse/core'
import { getCurrentInstance, nextTick, ref, watch } from 'vue'

const usePrintEvents = createSharedComposable(() => {
  const isPrinting = ref(false)
  useEventListener(window, 'beforeprint', () => (isPrinting.value = true))
  useEventListener(window, 'afterprint', async () => {
    // In Firefox, the page has its own colours again only after this event.
    await nextTick()
    isPrinting.value = false
  })
  return isPrinting
})

/**
 * Tells whether the page is being printed: from right before the browser takes it until its dialog has closed, whether
 * anything was printed or not. Meanwhile the browser may take the page again, as for paper of another size.
 *
 * The component that asks is drawn anew at once, since Firefox doesn't wait for Vue's next round of drawing.
 */
export function usePrinting() {
  const isPrinting = usePrintEvents()
  const component = getCurrentInstance()
  watch(
    isPrinting,
    () => {
      if (isPrinting.value) component?.update()
    },
    { flush: 'sync' },
  )
  return isPrinting
}
