import { storeToRefs } from 'pinia'
import { computed, ref, watch, type Ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { useLoad } from '@/shared/useLoad'
import { listArguments, noFilters, noStats, useBotListStore } from '@/stores/botListStore'
import type { ActionAnswer } from '@/types/api'
import type { Bot, BotFilters, BotListStats } from '@/types/bot'
import type { AnswerOf } from '@/types/remote/contract'

type Change = Pick<Bot, 'id'> & Partial<Pick<Bot, 'status' | 'isLive' | 'hasPauseNewLotAdd'>>

/** Where a list of bots comes from, and where its switches are saved. */
export interface BotSource {
  bots: Readonly<Ref<readonly Bot[]>>
  stats: Readonly<Ref<BotListStats>>
  filters: Ref<BotFilters>
  loading: Readonly<Ref<boolean>>
  /** Set when the last load in sight has failed. */
  failed: Readonly<Ref<unknown>>
  load: (silent?: boolean) => Promise<unknown>
  save: (change: Change) => Promise<ActionAnswer>
  /** What is left to do once a saved change has been told. */
  afterSave?: () => unknown
}

/** The user's own bots. List and filters live in the store and outlast a visit; saving reloads them. */
export function useOwnBots(): BotSource {
  const store = useBotListStore()
  const { items, stats, filters, itemsLoading, itemsFailed } = storeToRefs(store)
  return {
    bots: items,
    stats,
    filters,
    loading: itemsLoading,
    failed: itemsFailed,
    load: store.fetchBots,
    async save(change) {
      if (!items.value.some(({ id }) => id === change.id)) throw new Error('Bot not found')
      return store.updateBots(change)
    },
  }
}

/** The bots on the enterprise server that is allotted to the user. Everything begins anew with each visit. */
export function useEnterpriseBots(): BotSource {
  type Answer = AnswerOf<'enterprise-bot', 'botList'>
  const filters = ref(noFilters())
  const stats = ref(noStats())
  const { data, loading, failed, load } = useLoad<Answer>(
    () => remoteCall('enterprise-bot', 'botList', listArguments(filters.value)),
    { initial: {}, immediate: false, onFailure: 'empty', label: 'Error fetching enterprise bots:' },
  )
  watch(data, ({ meta }) => {
    if (meta?.stats) stats.value = meta.stats
  })
  return {
    bots: computed(() => data.value.data ?? []),
    stats,
    filters,
    loading,
    failed,
    load: (silent = false) => load({ silent }),
    save: (change) => remoteCall('enterprise-bot', 'saveBot', { data: change }),
    afterSave: load,
  }
}
