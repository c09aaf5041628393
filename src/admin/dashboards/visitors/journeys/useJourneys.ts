import { computed, reactive, ref, shallowRef } from 'vue'
import { pathCall } from '@/app/pathCall'
import { always } from '@/shared/answers/failures'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import type { IpJourneyStats } from '@/types/ipJourney'
import type { Figures } from '../../widgets/useFigures'
import { visitsIn } from '../api'

export interface JourneyChoice {
  days: number
  perPage: number
  page: number
  converted: 'true' | 'false' | null
}

type Query = JourneyChoice & { search: string }

const FAILED = 'Failed to load IP journey stats.'

/**
 * Loads the overview of a period and a page of its journeys, which come in one answer. When only the search or the page
 * changes, the journeys count as former ones, while the overview still holds.
 */
export function useJourneys() {
  const choice = ref<JourneyChoice>({ days: 30, perPage: 50, page: 1, converted: null })
  const search = ref('')
  useKeptChoice('journeys', choice)
  useKeptChoice('search among journeys', search)
  const asked = shallowRef<Query>({ ...choice.value, search: search.value.trim() })

  async function fetchStats() {
    const text = search.value.trim()
    // The results of another search begin at the first page.
    if (text !== asked.value.search) choice.value = { ...choice.value, page: 1 }
    const query = { ...choice.value, search: text }
    asked.value = query
    const { days, perPage: per_page, page, converted } = query
    const answer = await pathCall('GET /admin/ip-journeys', {
      query: {
        sort: 'last_visit_at',
        dir: 'desc',
        per_page,
        page,
        days,
        ...(query.search && { search: query.search }),
        ...(converted && { converted }),
      },
    })
    return { query, stats: visitsIn(answer) }
  }

  const {
    data: held,
    loading,
    failed,
    load,
  } = useLoad<Awaited<ReturnType<typeof fetchStats>> | null>(fetchStats, {
    initial: null,
    report: 'notice',
    label: FAILED,
    failureText: always(FAILED),
  })

  const isOtherPeriod = computed(() => held.value !== null && held.value.query.days !== asked.value.days)
  const isOtherPage = computed(() => {
    if (held.value === null || isOtherPeriod.value) return false
    return JSON.stringify(held.value.query) !== JSON.stringify(asked.value)
  })

  /** Makes figures of a part of the answer. Former figures go when the load of new ones fails. */
  const figuresOf = (isFormer: () => boolean, failure: () => string | null): Figures<IpJourneyStats> =>
    reactive({
      data: computed(() => (isFormer() && failed.value ? null : (held.value?.stats ?? null))),
      loading,
      failed: computed(failure),
      isFormer: computed(isFormer),
      loadedAt: null,
      load,
    })

  function show(change: Partial<JourneyChoice>): void {
    choice.value = { ...choice.value, ...change }
    void load()
  }

  return {
    choice,
    search,
    overview: figuresOf(
      () => isOtherPeriod.value,
      () => (isOtherPage.value ? null : failed.value),
    ),
    journeys: figuresOf(
      () => isOtherPage.value,
      () => (isOtherPage.value ? failed.value : null),
    ),
    show,
    load,
  }
}
