import { onMounted, readonly, ref } from 'vue'
import { afterPaint } from './afterPaint'

/** Becomes true once the component was painted for the first time, for parts that can wait until then. */
export function useAfterPaint() {
  const isPainted = ref(false)
  onMounted(() => afterPaint(() => (isPainted.value = true)))
  return readonly(isPainted)
}
