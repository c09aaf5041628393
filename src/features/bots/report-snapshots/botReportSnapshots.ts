import { defineStore } from 'pinia'
import { computed, ref, shallowRef, type Ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import { notify } from '@/shared/steps/notify'
import { recordsOf, rowsOf } from '@/shared/answers/rows'
import { sharedLoads } from '@/stores/sharedLoads'
import { holdsUserData } from '@/stores/userData'
import type { SnapshotArgs } from '@/types/remote/bot'
import type { BotPnLSeries, BotSnapshotSummary, SnapshotDateGroup } from '@/types/botSnapshot'

export interface SnapshotFilters {
  botId: number | null
  type: 'step' | 'daily' | null
  /** The first day and, in `to`, the last one, both written year-month-day. */
  from: string | null
  to: string | null
}

const noFilters = (): SnapshotFilters => ({ botId: null, type: null, from: null, to: null })

/**
 * The data and filters of the snapshots screen. They are kept while the client runs, so that the screen reopens as it
 * was left.
 */
export const useBotReportSnapshots = defineStore('botReportSnapshots', () => {
  const dateGroups = shallowRef<SnapshotDateGroup[]>([])
  const loading = ref(false)
  /** Whether the last load of the snapshots failed: an empty list doesn't mean then that there are none. */
  const failed = ref(false)
  const filters = ref(noFilters())
  const botPnLData = shallowRef<BotPnLSeries | null>(null)
  const botPnLLoading = ref(false)
  const botSummaries = shallowRef<BotSnapshotSummary[]>([])
  const botSummariesLoading = ref(false)
  const selectedSnapshot = shallowRef<{ botId?: number } | null>(null)
  const selectedSnapshotLoading = ref(false)

  const hasActiveFilters = computed(() => Object.values(filters.value).some(Boolean))

  /** Makes one kind of load. `take` stores the answer, or gets null after a failure. */
  function loader<Args, Answer>(
    ask: (args: Args) => Promise<Answer>,
    busy: Ref<boolean>,
    texts: { log: string; notice: string },
    take: (answer: Answer | null) => void,
  ) {
    const begin = sharedLoads(busy)
    return async (args: Args, silent: boolean): Promise<Answer | null> => {
      const { isNewest, finish } = begin(silent)
      try {
        const answer = await ask(args)
        if (!isNewest()) return null
        take(answer)
        return answer
      } catch (error) {
        if (!isNewest()) return null
        logFailure(error, texts.log)
        if (!silent) notify('negative', texts.notice)
        take(null)
        return null
      } finally {
        finish()
      }
    }
  }

  const loadSnapshots = loader(
    (args: SnapshotArgs) => remoteCall('bot', 'botReportSnapshots', args),
    loading,
    { log: 'Error fetching bot report snapshots:', notice: 'Failed to fetch bot report snapshots' },
    (answer) => {
      dateGroups.value = recordsOf(answer?.data)
      failed.value = !answer
    },
  )
  const loadSeries = loader(
    (args: SnapshotArgs) => remoteCall('bot', 'botPnLVsDate', args),
    botPnLLoading,
    { log: 'Error fetching bot PnL vs date:', notice: 'Failed to fetch bot PnL data' },
    (answer) => {
      botPnLData.value = answer && { dates: [...rowsOf(answer.dates)], bots: recordsOf(answer.bots) }
    },
  )
  const loadSummaries = loader(
    (args: SnapshotArgs) => remoteCall('bot', 'botReportSnapshotsSummary', args),
    botSummariesLoading,
    { log: 'Error fetching bot summaries:', notice: 'Failed to fetch bot summaries' },
    (answer) => {
      botSummaries.value = recordsOf(answer?.bots)
    },
  )
  const loadDetails = loader(
    (snapshotId: number) => remoteCall('bot', 'botReportSnapshotDetails', { snapshotId }),
    selectedSnapshotLoading,
    { log: 'Error fetching snapshot details:', notice: 'Failed to fetch snapshot details' },
    (answer) => {
      if (answer) selectedSnapshot.value = answer
    },
  )

  /** The arguments that the loads are made of. A filter that isn't set is undefined, and doesn't travel. */
  const wanted = computed(() => {
    const { botId, type, from, to } = filters.value
    return {
      bot: { botId: botId || undefined },
      type: type || undefined,
      days: { from: from || undefined, to: to || undefined },
    }
  })

  function fetchSnapshots(silent = false) {
    const { bot, type, days } = wanted.value
    return loadSnapshots({ ...bot, type, ...days }, silent)
  }
  const fetchBotPnLVsDate = (silent = false) => loadSeries({ ...wanted.value.bot, ...wanted.value.days }, silent)
  const fetchBotSummaries = (silent = false) => loadSummaries(wanted.value.days, silent)
  const fetchSnapshotDetails = (snapshotId: number, silent = false) => loadDetails(snapshotId, silent)

  function clearFilters(): void {
    filters.value = noFilters()
  }

  function setFilter(changed: Partial<SnapshotFilters>): void {
    filters.value = { ...filters.value, ...changed }
  }

  holdsUserData(() => {
    dateGroups.value = []
    failed.value = false
    botPnLData.value = null
    botSummaries.value = []
    selectedSnapshot.value = null
    for (const busy of [loading, botPnLLoading, botSummariesLoading, selectedSnapshotLoading]) busy.value = false
    clearFilters()
  })

  return {
    dateGroups,
    loading,
    failed,
    filters,
    botPnLData,
    botPnLLoading,
    botSummaries,
    botSummariesLoading,
    selectedSnapshot,
    selectedSnapshotLoading,
    hasActiveFilters,
    fetchSnapshots,
    fetchBotPnLVsDate,
    fetchBotSummaries,
    fetchSnapshotDetails,
    clearFilters,
    setFilter,
  }
})
