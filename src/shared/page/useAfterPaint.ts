import { onMounted, readonly, ref } from 'vue'
import { afterPaint } from './afterPaint'

/** Holds once what the component shows first has been painted. What can wait comes then. */
export function useAfterPaint() {
  const isPainted = ref(false)
  onMounted(() => afterPaint(() => (isPainted.value = true)))
  return readonly(isPainted)
}
