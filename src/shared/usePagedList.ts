import { computed, ref, watch, type WatchSource } from 'vue'
import type { PagedList, PageMeta } from '@/types/api'
import { useLoad, type LoadOptions } from './useLoad'

interface PageQuery {
  page: number
  perPage: number
}

interface PagedOptions extends LoadOptions {
  perPage?: number
  /** A change goes back to the first page and loads. */
  filters?: WatchSource
}

/** A list that the service hands out page by page. `page` and `perPage` load when they are set. */
export function usePagedList<Row, Stats = unknown>(
  fetchPage: (query: PageQuery) => Promise<PagedList<Row, Stats>>,
  { perPage: firstSize = 25, filters, ...options }: PagedOptions = {},
) {
  const query = ref<PageQuery>({ page: 1, perPage: firstSize })
  const noPage: PagedList<Row, Stats> = {
    data: [],
    meta: { current_page: 1, last_page: 1, per_page: firstSize, total: 0, from: null, to: null },
  }

  async function fetchExisting(): Promise<PagedList<Row, Stats>> {
    const asked = query.value
    const answer = await fetchPage(asked)
    const last = Math.max(1, answer.meta.last_page)
    if (answer.data.length || asked.page <= last || query.value !== asked) return answer
    // The page has vanished since, as when its last row was deleted.
    query.value = { ...asked, page: last }
    return fetchPage(query.value)
  }

  const { data, loading, failed, load } = useLoad(fetchExisting, { ...options, initial: noPage })

  function show(change: Partial<PageQuery>): void {
    query.value = { ...query.value, ...change }
    void load()
  }
  if (filters) watch(filters, () => show({ page: 1 }), { deep: true })

  return {
    rows: computed(() => data.value.data),
    meta: computed<PageMeta<Stats>>(() => data.value.meta),
    page: computed({ get: () => query.value.page, set: (page: number) => show({ page }) }),
    perPage: computed({ get: () => query.value.perPage, set: (perPage: number) => show({ page: 1, perPage }) }),
    loading,
    failed,
    load,
  }
}
