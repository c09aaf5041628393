import { onBeforeUpdate, onErrorCaptured, ref } from 'vue'
import { logFailure } from '@/shared/answers/failures'

/**
 * Vue names the step that failed in words, and by a number in the built client: a setup, a drawing, or a value that
 * either needs.
 */
const WHILE_DRAWING = /^(setup function|render function|watcher getter|component update)$|#runtime-(0|1|2|15)$/

/** Faults that were logged already: twenty rows with the same fault are logged once. */
const logged = new Set<string>()
function logOnce(error: Error): void {
  const fault = error.stack ?? error.message
  if (!logged.has(fault)) logFailure(error)
  logged.add(fault)
}

/**
 * Tells whether a component within this one can't be drawn. That component is tried again whenever this one is drawn
 * anew.
 */
export function useFaultGuard(onFault?: () => void) {
  const hasFailed = ref(false)
  const retry = () => (hasFailed.value = false)
  let isSaying = false

  onErrorCaptured((error, _, stage) => {
    if (!WHILE_DRAWING.test(stage)) return
    logOnce(error)
    isSaying = true
    hasFailed.value = true
    onFault?.()
    return false
  })
  onBeforeUpdate(() => {
    if (!isSaying) retry()
    isSaying = false
  })
  return { hasFailed, retry }
}
