import { tryOnScopeDispose, useEventListener } from '@vueuse/core'
import { onBeforeRouteLeave } from 'vue-router'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { askBeforeLeaving } from '@/shared/page/departure'
import { mayDiscard, type Unsaved } from './mayDiscard'

/** A function for each open form, which tells whether the form holds a text that would be lost with it. */
const held = new Set<() => boolean>()

export const isAnythingUnsaved = () => [...held].some((isHeld) => isHeld())

/** Adds to a question that ends the session what a yes would lose. */
export const tellingLoss = (question: string): string =>
  isAnythingUnsaved() ? `${question} What you have changed here has not been saved.` : question

/** For text that must not be stored as a draft, as secrets: the user is asked before leaving the screen or the page. */
export function useUnsaved(isWritten: Unsaved['isWritten']): Unsaved {
  const sameSession = sessionGuard()
  const isHeld = () => isWritten.value && sameSession()
  held.add(isHeld)
  tryOnScopeDispose(() => held.delete(isHeld))
  useEventListener(window, 'beforeunload', (event) => {
    if (isHeld()) askBeforeLeaving(event)
  })
  // After a sign-out there is nothing to ask: the screen has to go. One that has just been confirmed must not be held up.
  onBeforeRouteLeave(({ path }) => path === '/logout' || !sameSession() || mayDiscard({ isWritten }))
  return { isWritten }
}
