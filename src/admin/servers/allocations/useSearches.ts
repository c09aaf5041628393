import { tryOnScopeDispose } from '@vueuse/core'
import { remoteCall } from '@/app/remoteCall'
import { useLoad } from '@/shared/useLoad'
import type { SearchOption } from '../widgets/SearchSelect.vue'

/** The choices of users and plans, by what is typed. Each search ends the one before, of either kind. */
export function useSearches() {
  let running: AbortController | undefined
  const abort = () => running?.abort()
  tryOnScopeDispose(abort)

  function useSearch(method: 'userSearch' | 'planSearch') {
    let body: { query?: string } = {}
    let signal: AbortSignal | undefined
    const { data, loading, failed, load } = useLoad(
      async (): Promise<SearchOption[]> => {
        const found = (await remoteCall('traderManager', method, body, { signal })).data ?? []
        return found.map(({ id, label }) => ({ value: id, label }))
      },
      { initial: [], report: 'none' },
    )
    function search(query: string): Promise<boolean> {
      abort()
      running = new AbortController()
      ;[body, signal] = [{ query }, running.signal]
      return load()
    }
    return { options: data, loading, failed, search }
  }

  return { user: useSearch('userSearch'), plan: useSearch('planSearch'), abort }
}
