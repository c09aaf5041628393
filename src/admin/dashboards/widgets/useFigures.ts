import { ref, shallowRef, watch, type WatchSource } from 'vue'
import { useLoad, type LoadContext, type LoadOptions } from '@/shared/loads/useLoad'

/** What a dashboard has loaded. `LoadedFigures` shows it, and whether the load runs or has failed. */
export interface Figures<Data> {
  readonly data: Data | null
  readonly loading: boolean
  readonly failed: string | null
  /** Whether `data` belongs to the former choice. */
  readonly isFormer: boolean
  /** When `data` was loaded. */
  readonly loadedAt: Date | null
  load: () => Promise<boolean>
}

/**
 * Loads figures at once, and again whenever `choice`, a period or filters, changes. Until the answer is there, the
 * figures of the former choice stay, marked as such; if the load fails, they go. If a refresh of the same choice fails,
 * they stay.
 */
export function useFigures<Data extends object>(
  choice: WatchSource | WatchSource[],
  fetcher: (ask: LoadContext) => Promise<Data | null>,
  options: Omit<LoadOptions, 'onFailure'> = {},
): Figures<Data> {
  const isFormer = ref(false)
  const loadedAt = shallowRef<Date | null>(null)
  const { data, loading, failed, load } = useLoad<Data | null>(fetcher, {
    failureText: options.label?.replace(/:$/, ''),
    ...options,
    initial: null,
    onFailure: () => (isFormer.value ? 'empty' : 'keep'),
  })

  watch(
    data,
    (shown) => {
      isFormer.value = false
      loadedAt.value = shown && new Date()
    },
    { flush: 'sync' },
  )
  watch(choice, () => {
    isFormer.value = data.value !== null
    void load()
  })

  return {
    get data() {
      return data.value
    },
    get loading() {
      return loading.value
    },
    get failed() {
      return failed.value
    },
    get isFormer() {
      return isFormer.value
    },
    get loadedAt() {
      return loadedAt.value
    },
    load: () => load(),
  }
}
