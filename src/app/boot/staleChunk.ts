import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { START_LOCATION, type Router } from 'vue-router'
import { logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { isAnythingUnsaved } from '@/shared/forms/useUnsaved'
import { isDeparting, mendPage } from '@/shared/page/departure'
import { isAnythingOpen } from '@/shared/page/isAnythingOpen'
import { storedJson } from '@/shared/page/storedJson'
import { replaceWrongFiles } from '@/shared/page/wrongFiles'
import { notify } from '@/shared/steps/notify'
import { isAnyStepRunning } from '@/shared/steps/records'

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

/** Milliseconds between two looks whether the page may go. */
const LOOK_EVERY = 1000
/** Milliseconds for which the page stays once somebody has finished, so that the notice of the outcome can be read. */
const TOLD_FOR = 4000

/** Tells whether the page has to stay for now. */
type Busy = () => boolean

/**
 * Makes a check that says yes while `isBusy` does, and for `TOLD_FOR` after that. With `isTelling`, a notice stands
 * already, and the check begins as if somebody had just finished.
 */
function untilTold(isBusy: Busy, isTelling = false): Busy {
  let staysUntil = isTelling ? Date.now() + TOLD_FOR : 0
  return () => {
    if (isBusy()) staysUntil = Date.now() + TOLD_FOR
    return Date.now() < staysUntil
  }
}

/**
 * Makes the check for a missing part that can wait until somebody has finished, as until they have paid. A notice that
 * stands already doesn't hold the page up for longer, since some stay until they are dismissed. Unsaved changes do, as an
 * iPhone would drop them without a question. A notice tells so: until then, a button whose part is missing does nothing.
 */
function whileInUse(): Busy {
  const isTelling = document.querySelector('.q-notification') !== null
  if (isAnythingUnsaved())
    notify('info', 'A part of this page is missing. The page loads anew once your changes are saved.')
  return untilTold(() => isAnyStepRunning() || isAnythingOpen() || isAnythingUnsaved(), isTelling)
}

/**
 * Makes the check for somebody who wants to open another screen. They have done with this one, except for a step under
 * way, whose request the browser would break off, and for a question that comes up meanwhile.
 */
function beforeNextScreen(): Busy {
  // The link itself may stand in a dialog, which stays open until the page goes.
  const wasOpen = isAnythingOpen()
  return untilTold(() => isAnyStepRunning() || (!wasOpen && isAnythingOpen()))
}

const mayProbe = () => Date.now() - Math.max(probedAt, lastProbe().at) >= pause

function noteProbe(): void {
  probedAt = Date.now()
  try {
    sessionStorage.setItem(PROBE_KEY, JSON.stringify({ at: probedAt, release }))
  } catch {
    // Without storage the pause holds for this page alone.
  }
}

/** Fails while the server is not back yet. */
async function findServer(): Promise<void> {
  const address = `${window.location.origin}/app/${Date.now()}`
  const answer = await fetch(address, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PAUSE) })
  if (!answer.ok) throw new Error('Not served yet')
  await replaceWrongFiles()
}

/**
 * Loads the page anew if the server answers, and tells whether the page goes. This happens at most every ten seconds, or
 * every ten minutes once it was in vain, but always for a `wanted` address, which is then opened instead. The page stays
 * for as long as `isBusy` says so.
 *
 * Somebody who is leaving the page is let go. Firefox breaks off what still loads then, and calls it missing.
 */
export async function reloadWhenServed(wanted?: string, isBusy?: Busy): Promise<boolean> {
  if (isDeparting()) return true
  destination = wanted ?? destination
  if (!wanted && !mayProbe()) return false
  isBusy ??= whileInUse()
  try {
    do {
      noteProbe()
      while (isBusy()) {
        await promiseTimeout(LOOK_EVERY)
        // Other missing parts leave the reload to this one, and the pause counts from the end of the wait.
        noteProbe()
      }
      await findServer()
      // Something may have begun before the server answered.
    } while (isBusy())
  } catch {
    // The next missing part tries again.
    destination = undefined
    return false
  }
  // Whoever has opened another screen meanwhile may have begun to write there.
  if (wanted && !destination) return true
  if (!isDeparting()) mendPage(destination)
  return true
}

/** Whether the code of the page's first screen could not be loaded, so that there is nothing else to show. */
export const isFirstScreenMissing = ref(false)

/** Loads the page anew for its first screen, at whose address it already is. There is nothing yet that could be lost. */
const reloadFirst = () => reloadWhenServed(undefined, () => false)

/** Opens another screen by loading the page anew. */
function reloadFor(address: string): Promise<boolean> {
  const isBusy = beforeNextScreen()
  if (isBusy()) notify('info', 'This screen opens once your last step is done.')
  return reloadWhenServed(address, isBusy)
}

/**
 * When a screen's code is missing after a new release, opens the screen by loading the page anew, or says that it could
 * not be loaded.
 */
export function staleScreenBoot(router: Router): void {
  router.onError(async (error: unknown, to, from) => {
    const isStale = isStaleChunk(error)
    const isFirst = from === START_LOCATION
    const reloading = isStale && (isFirst ? reloadFirst() : reloadFor(to.fullPath))
    logFailure(error)
    if (await reloading) return
    if (isFirst) isFirstScreenMissing.value = true
    else if (isStale) notify('negative', 'This screen could not be loaded. Please try again.')
  })
  // Whoever has opened another screen meanwhile stays there. A screen may also change its own query.
  router.afterEach((to, from, failure) => {
    if (!failure && to.path !== from.path) destination = undefined
  })
}
