import { isRecord } from '@/shared/answers/rows'
import { ownerHere } from '@/shared/forms/keptDrafts'

const keptIn = (state: unknown) => (isRecord(state) && isRecord(state.kept) ? state.kept : {})

/**
 * Keeps a value in the screen's entry of the browser's history. `found` is the value that the same user left there
 * before coming back to this entry; a newly opened address has none.
 */
export function historyEntry(name: string): { found: unknown; leave: (value: unknown) => void } {
  const { pathname } = location
  const keyNow = () => `${ownerHere()} ${pathname} ${name}`

  function leave(value: unknown): void {
    const state: unknown = history.state
    // An entry without a state isn't the router's, and one of another path belongs to the next screen.
    if (!isRecord(state) || location.pathname !== pathname) return
    // A copy as plain data: the browser can't store Vue's reactive objects.
    const kept: unknown = JSON.parse(JSON.stringify({ ...keptIn(state), [keyNow()]: value }))
    history.replaceState({ ...state, kept }, '')
  }

  return { found: keptIn(history.state)[keyNow()], leave }
}
