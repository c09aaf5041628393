import { tryOnScopeDispose } from '@vueuse/core'
import { nextTick, type Ref } from 'vue'

/**
 * The choices of a screen that has just begun anew, by name. They wait here until the part of the new screen that takes
 * them has loaded.
 */
const kept = new Map<string, unknown>()
/** The path of the screen that the choices were made on. */
let keptAt = ''
let isRemaking = false

/**
 * Called by the frame to begin a screen anew. The screen that `remake` takes away leaves its choices to its successor.
 */
export function remakeScreen(remake: () => void): void {
  kept.clear()
  keptAt = window.location.pathname
  isRemaking = true
  remake()
  void nextTick(() => (isRemaking = false))
}

/**
 * Keeps a choice that isn't in the address when the screen begins anew, as it does with each new day: a user
 * who trades three lots must not come back to one.
 */
export function useKeptChoice<Choice>(name: string, choice: Ref<Choice>): void {
  if (kept.has(name) && window.location.pathname === keptAt) choice.value = kept.get(name) as Choice
  kept.delete(name)
  tryOnScopeDispose(() => isRemaking && kept.set(name, choice.value))
}
