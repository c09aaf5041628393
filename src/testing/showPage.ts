import { vi } from 'vitest'

/** Another tab comes before the page, or the page comes back. */
export function showPage(state: DocumentVisibilityState): void {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
  document.dispatchEvent(new Event('visibilitychange'))
}
