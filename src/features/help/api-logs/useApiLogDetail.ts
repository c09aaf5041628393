import { ref } from 'vue'
import { useLoad } from '@/shared/loads/useLoad'
import type { ApiLogDetail } from '@/types/apiLog'
import { fetchApiLog } from './apiLogs'

/** Holds one market version in full, with the bots' runs that worked on it. */
export function useApiLogDetail(withEventsOnly: () => boolean) {
  const isOpen = ref(false)
  let version = ''

  const {
    data: detail,
    loading,
    load,
  } = useLoad(fetchDetail, {
    initial: null,
    immediate: false,
    report: 'notice',
    failureText: (): string => (detail.value ? 'Failed to refresh bot logs' : 'Failed to load API log details'),
  })

  async function fetchDetail(): Promise<ApiLogDetail | null> {
    const held = detail.value
    const answer = await fetchApiLog(version, withEventsOnly())
    return held || answer ? { ...held, ...answer } : null
  }

  function show(wanted: string | null | undefined): void {
    if (!wanted) return
    version = wanted
    detail.value = null
    isOpen.value = true
    void load()
  }

  /** Loads the same version anew. The former details stay until the answer is there. */
  async function refresh(): Promise<void> {
    if (detail.value?.market_version) await load()
  }

  return { detail, loading, isOpen, show, refresh }
}
