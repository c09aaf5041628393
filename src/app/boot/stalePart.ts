/** A new release replaces the files of the old one; a page that is still open then fails to load its next part. */
const STALE_PART = [
  'Failed to fetch dynamically imported module',
  'Importing a module script failed',
  'Unable to preload CSS',
]

const PAUSE = 10_000
/** Kept over the reload: a part that stays missing must not reload the page without end. */
const PROBED_KEY = 'orvix_reload_probe_at'

export const isStalePart = (message: string) => STALE_PART.some((text) => message.includes(text))

let probedAt = 0

function mayProbe(now: number): boolean {
  let last = probedAt
  try {
    last = Math.max(last, Number(sessionStorage.getItem(PROBED_KEY)) || 0)
    if (now - last >= PAUSE) sessionStorage.setItem(PROBED_KEY, String(now))
  } catch {
    // Without storage the pause holds for this page alone.
  }
  if (now - last < PAUSE) return false
  probedAt = now
  return true
}

/** Reloads the page once the server answers again, at most every ten seconds. */
export async function reloadWhenServed(): Promise<void> {
  const now = Date.now()
  if (!mayProbe(now)) return
  try {
    const answer = await fetch(`${window.location.origin}/app/${now}`, { method: 'HEAD', cache: 'no-store' })
    if (answer.ok) window.location.reload()
  } catch {
    // Not served yet: the next missing part asks again.
  }
}
