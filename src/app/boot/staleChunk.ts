import { ref } from 'vue'
import { START_LOCATION, type Router } from 'vue-router'
import { logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { isDeparting, mendPage } from '@/shared/page/departure'
import { storedJson } from '@/shared/page/storedJson'
import { replaceWrongFiles } from '@/shared/page/wrongFiles'
import { notify } from '@/shared/steps/notify'

/**
 * The messages by which browsers say that a part of the client is missing. A new release replaces the files of the old
 * one, so a page that is still open fails to load its next part. Some of the messages are about the page that is served
 * in place of a missing file.
 */
const STALE_CHUNK = [
  'Failed to fetch dynamically imported module',
  'error loading dynamically imported module',
  'Importing a module script failed',
  'is not a valid JavaScript MIME type',
  'Unable to preload CSS',
]

const PAUSE = 10_000
/** The pause once a reload has brought the same release again: an ad blocker, say, keeps the part away. */
const LONG_PAUSE = 10 * 60_000

/**
 * Storage key of the last probe. It outlives the reload, so that a part that stays missing can't reload the page without
 * end.
 */
const PROBE_KEY = 'orvix_reload_probe'

interface Probe {
  at: number
  /** The release that the page was from: the address of this file, which changes with any other file of the client. */
  release: string
}

const isProbe = (value: unknown): value is Probe =>
  isRecord(value) && typeof value.at === 'number' && typeof value.release === 'string'
const lastProbe = () => storedJson(PROBE_KEY, isProbe, { at: 0, release: '' }, 'sessionStorage')

export function isStaleChunk(reason: unknown): boolean {
  const message = reason instanceof Error ? reason.message : String(reason ?? '')
  return STALE_CHUNK.some((text) => message.includes(text))
}

const release = import.meta.url
const pause = lastProbe().release === release ? LONG_PAUSE : PAUSE
let probedAt = 0

/**
 * The address that the person wanted to open. Reloads for other missing parts lead there too, not back to the page
 * before.
 */
let destination: string | undefined

function mayProbe(now: number): boolean {
  if (now - Math.max(probedAt, lastProbe().at) < pause) return false
  probedAt = now
  try {
    sessionStorage.setItem(PROBE_KEY, JSON.stringify({ at: now, release }))
  } catch {
    // Without storage the pause holds for this page alone.
  }
  return true
}

/**
 * Loads the page anew if the server answers, and tells whether the page goes. This happens at most every ten seconds, or
 * every ten minutes once it was in vain, but always for a `wanted` address, which is then opened instead.
 *
 * Somebody who is leaving the page is let go. Firefox breaks off what still loads then, and calls it missing.
 */
export async function reloadWhenServed(wanted?: string): Promise<boolean> {
  if (isDeparting()) return true
  const now = Date.now()
  destination = wanted ?? destination
  if (!mayProbe(now) && !wanted) return false
  try {
    const address = `${window.location.origin}/app/${now}`
    const answer = await fetch(address, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PAUSE) })
    if (!answer.ok) throw new Error('Not served yet')
    await replaceWrongFiles()
  } catch {
    // The server is not back yet. The next missing part tries again.
    destination = undefined
    return false
  }
  if (!isDeparting()) mendPage(destination)
  return true
}

/** Whether the code of the page's first screen could not be loaded, so that there is nothing else to show. */
export const isFirstScreenMissing = ref(false)

/**
 * When a screen's code is missing after a new release, opens the screen by loading the page anew, or says that it could
 * not be loaded.
 */
export function staleScreenBoot(router: Router): void {
  router.onError(async (error: unknown, to, from) => {
    const isStale = isStaleChunk(error)
    const isFirst = from === START_LOCATION
    // The page is already at the address of its first screen, so reloading it is enough.
    const reloading = isStale && reloadWhenServed(isFirst ? undefined : to.fullPath)
    logFailure(error)
    if (await reloading) return
    if (isFirst) isFirstScreenMissing.value = true
    else if (isStale) notify('negative', 'This screen could not be loaded. Please try again.')
  })
}
