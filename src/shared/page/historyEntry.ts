import { isRecord } from '@/shared/answers/rows'
import { ownerHere } from '@/shared/forms/keptDrafts'

const keptIn = (state: unknown) => (isRecord(state) && isRecord(state.kept) ? state.kept : {})

/**
 * What a screen leaves in its entry of the browser's history is `found` by who comes back to it. Who opens the same
 * address anew, or is somebody else, begins anew.
 */
export function historyEntry(name: string): { found: unknown; leave: (value: unknown) => void } {
  const { pathname } = location
  const keyNow = () => `${ownerHere()} ${pathname} ${name}`

  function leave(value: unknown): void {
    const state: unknown = history.state
    // Entries are the router's; on the way to another screen, the present one is no longer this screen's.
    if (!isRecord(state) || location.pathname !== pathname) return
    // As plain data: the browser stores nothing that is watched.
    const kept: unknown = JSON.parse(JSON.stringify({ ...keptIn(state), [keyNow()]: value }))
    history.replaceState({ ...state, kept }, '')
  }

  return { found: keptIn(history.state)[keyNow()], leave }
}
