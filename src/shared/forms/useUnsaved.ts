import { tryOnScopeDispose, useEventListener } from '@vueuse/core'
import { onBeforeRouteLeave } from 'vue-router'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { mayDiscard, type Unsaved } from './mayDiscard'

/** For each screen and form that is open, whether something would be lost with it. */
const held = new Set<() => boolean>()

export const isAnythingUnsaved = () => [...held].some((isHeld) => isHeld())

/** For what is written and can't be stored, as secrets must not: who leaves the screen or the page is asked first. */
export function useUnsaved(isWritten: Unsaved['isWritten']): Unsaved {
  const sameSession = sessionGuard()
  const isHeld = () => isWritten.value && sameSession()
  held.add(isHeld)
  tryOnScopeDispose(() => held.delete(isHeld))
  useEventListener(window, 'beforeunload', (event) => {
    if (isHeld()) event.preventDefault()
  })
  // Who is signed out can't stay.
  onBeforeRouteLeave(() => !sameSession() || mayDiscard({ isWritten }))
  return { isWritten }
}
