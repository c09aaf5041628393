import { tryOnScopeDispose } from '@vueuse/core'
import { nextTick, type Ref } from 'vue'

/** What was chosen on a screen that has just begun anew, by name. A part of it may take its choice only once it has loaded. */
const kept = new Map<string, unknown>()
/** That screen's path. */
let keptAt = ''
let isRemaking = false

/** For the frame: the screen that goes by this leaves its choices to the one that comes. */
export function remakeScreen(remake: () => void): void {
  kept.clear()
  keptAt = window.location.pathname
  isRemaking = true
  remake()
  void nextTick(() => (isRemaking = false))
}

/**
 * With a new day a screen begins anew, wherever its person was in it. This keeps a choice that isn't in the address: who
 * trades three lots must not come back to one.
 */
export function useKeptChoice<Choice>(name: string, choice: Ref<Choice>): void {
  if (kept.has(name) && window.location.pathname === keptAt) choice.value = kept.get(name) as Choice
  kept.delete(name)
  tryOnScopeDispose(() => isRemaking && kept.set(name, choice.value))
}
