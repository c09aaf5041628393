import { useEventListener } from '@vueuse/core'
import { onBeforeRouteLeave } from 'vue-router'
import { mayDiscard, type Unsaved } from './mayDiscard'
import { sessionGuard } from './sessionGuard'

/** For what is written and can't be stored, as secrets must not: who leaves the screen or the page is asked first. */
export function useUnsaved(isWritten: Unsaved['isWritten']): Unsaved {
  const sameSession = sessionGuard()
  useEventListener(window, 'beforeunload', (event) => {
    if (isWritten.value && sameSession()) event.preventDefault()
  })
  // Who is signed out can't stay.
  onBeforeRouteLeave(() => !sameSession() || mayDiscard({ isWritten }))
  return { isWritten }
}
