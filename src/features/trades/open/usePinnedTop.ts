import { useQuasar } from 'quasar'
import { getCurrentInstance, onMounted, ref, watch } from 'vue'

/** Measures where the frame's fixed header ends: a page's own head stops there while the page scrolls. */
export function usePinnedTop() {
  const top = ref('0px')
  const { screen } = useQuasar()
  const instance = getCurrentInstance()

  function measure(): void {
    const root: unknown = instance?.proxy?.$el
    const container = root instanceof Element ? root.closest('.q-page-container') : null
    if (container) top.value = getComputedStyle(container).paddingTop
  }
  onMounted(measure)
  watch(() => screen.width, measure, { flush: 'post' })
  return top
}
