import { vi } from 'vitest'

/** Hides the page, as behind another tab, or brings it back. */
export function showPage(state: DocumentVisibilityState): void {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
  document.dispatchEvent(new Event('visibilitychange'))
}
