import { tryOnBeforeMount, tryOnScopeDispose } from '@vueuse/core'
import { ref, shallowRef, toValue, type MaybeRefOrGetter, type Ref, type ShallowRef } from 'vue'
import { accepted, apiErrorMessage, logFailure } from '@/shared/answers/failures'
import { notify } from '@/shared/steps/notify'
import { endReload, reloadable } from '@/shared/steps/reloads'
import { onSessionEnd, sessionGuard } from './sessionGuard'

export interface LoadOptions {
  /** Load as soon as the screen is set up. */
  immediate?: boolean
  /** Whether a failed load leaves the former data or the initial data. A silent load always leaves the former. */
  onFailure?: MaybeRefOrGetter<'keep' | 'empty'>
  report?: 'log' | 'notice' | 'none'
  /**
   * The text of a failure that brings none of its own. A function, as `always` makes one, gives the text of every
   * failure.
   */
  failureText?: string | ((error: unknown) => string)
  /** The notice's text where it differs from `failed`; null shows no notice. */
  notice?: (error: unknown) => string | null
  /** Stands before the failure in the log. */
  label?: string
  /** For data that no step on this screen changes: steps don't wait for this load. */
  beside?: boolean
}

/** Given to the function that asks the service. */
export interface LoadContext {
  silent: boolean
  /** Whether the answer would still be shown. A load of several requests checks this before each. */
  isWanted: () => boolean
}

export interface Loaded<T> {
  data: ShallowRef<T>
  loading: Ref<boolean>
  /** The text of the last failure, until a load succeeds. */
  failed: Ref<string | null>
  /** Tells whether the answer is now shown. A silent load doesn't set `loading` and shows no notice. */
  load: (options?: { silent?: boolean }) => Promise<boolean>
}

/**
 * Loads what a screen shows. The newest load wins; answers for a screen that has gone or a session that has ended
 * change nothing.
 */
export function useLoad<T>(
  fetcher: (ask: LoadContext) => Promise<T>,
  options: LoadOptions & { initial: T },
): Loaded<T> {
  const { initial, immediate = true, onFailure, report = 'log', failureText, notice, label, beside } = options
  const data = shallowRef(initial)
  const loading = ref(immediate)
  const failed = ref<string | null>(null)
  let newest = 0
  let shownBusy = false

  async function ask({ silent = false }: { silent?: boolean } = {}): Promise<boolean> {
    if (reload.isGone) return false
    const own = ++newest
    const sameSession = sessionGuard()
    const isWanted = () => own === newest && sameSession()
    // A silent load that overtakes a visible one takes over its `loading` and its notices.
    if (!silent) shownBusy = true
    const quiet = !shownBusy
    if (!quiet) loading.value = true
    try {
      const answer = accepted(await fetcher({ silent: quiet, isWanted }))
      if (!isWanted()) return false
      data.value = answer
      failed.value = null
      return true
    } catch (error) {
      if (!isWanted()) return false
      if (toValue(onFailure) === 'empty' && !quiet) data.value = initial
      failed.value = typeof failureText === 'function' ? failureText(error) : apiErrorMessage(error, failureText)
      if (report !== 'none') logFailure(error, label)
      const told = notice ? notice(error) : failed.value
      if (report === 'notice' && !quiet && told) notify('negative', told)
      return false
    } finally {
      if (own === newest) {
        shownBusy = false
        loading.value = false
      }
    }
  }

  const { load, reload } = reloadable(ask, [{ silent: true }])
  onSessionEnd(() => {
    data.value = initial
    failed.value = null
  })
  tryOnScopeDispose(() => {
    newest += 1
    endReload(reload)
  })
  if (immediate) tryOnBeforeMount(() => void load())
  return { data, loading, failed, load: beside ? ask : load }
}
