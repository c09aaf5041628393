import { ref } from 'vue'
import { START_LOCATION, type Router } from 'vue-router'
import { logFailure } from '@/shared/answers/failures'
import { notify } from '@/shared/steps/notify'

/**
 * A new release replaces the files of the old one; a page that is still open then fails to load its next part. Each
 * browser has its own words for that, some for the page that is served in place of a missing file.
 */
const STALE_CHUNK = [
  'Failed to fetch dynamically imported module',
  'error loading dynamically imported module',
  'Importing a module script failed',
  'is not a valid JavaScript MIME type',
  'Unable to preload CSS',
]

const PAUSE = 10_000
/** Kept over the reload: a part that stays missing must not reload the page without end. */
const PROBED_KEY = 'orvix_reload_probe_at'

export function isStaleChunk(reason: unknown): boolean {
  const message = reason instanceof Error ? reason.message : String(reason ?? '')
  return STALE_CHUNK.some((text) => message.includes(text))
}

let probedAt = 0
/** Where somebody wanted to go meanwhile: other missing parts must not lead back from there. */
let destination: string | undefined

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

/**
 * Loads the page anew once the server answers, and tells whether it does: at most every ten seconds, or at the address
 * that somebody wanted to go to.
 */
export async function reloadWhenServed(wanted?: string): Promise<boolean> {
  const now = Date.now()
  destination = wanted ?? destination
  if (!mayProbe(now) && !wanted) return false
  try {
    const address = `${window.location.origin}/app/${now}`
    const answer = await fetch(address, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PAUSE) })
    if (!answer.ok) throw new Error('Not served yet')
  } catch {
    // The next missing part asks again.
    destination = undefined
    return false
  }
  if (destination) window.location.assign(destination)
  else window.location.reload()
  return true
}

/** Whether the page has opened without its screen: there is nothing else to show then. */
export const isFirstScreenMissing = ref(false)

/** A move to a screen whose code is missing ends at that screen all the same, or says that it can't. */
export function staleScreenBoot(router: Router): void {
  router.onError(async (error: unknown, to, from) => {
    const isStale = isStaleChunk(error)
    const isFirst = from === START_LOCATION
    // A page that opens is at its address already.
    const reloading = isStale && reloadWhenServed(isFirst ? undefined : to.fullPath)
    logFailure(error)
    if (await reloading) return
    if (isFirst) isFirstScreenMissing.value = true
    else if (isStale) notify('negative', 'This screen could not be loaded. Please try again.')
  })
}
