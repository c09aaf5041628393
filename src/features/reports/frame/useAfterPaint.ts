import { onMounted, ref, type Ref } from 'vue'

/** Turns true once the browser has shown what is there: what takes long to draw lets the figures go first. */
export function useAfterPaint(): Ref<boolean> {
  const isPainted = ref(false)
  onMounted(() => requestAnimationFrame(() => setTimeout(() => (isPainted.value = true))))
  return isPainted
}
