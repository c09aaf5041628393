import { storeToRefs } from 'pinia'
import { computed, shallowRef, type Ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { useList, type List } from '@/shared/loads/useList'
import { listArguments, noStats, useBotListStore } from '@/stores/botListStore'
import type { ActionAnswer } from '@/types/api'
import type { Bot, BotFilters, BotListStats } from '@/types/bot'
import type { AnswerOf } from '@/types/remote/contract'
import { botFilterFields } from './filters'

type Change = Pick<Bot, 'id'> & Partial<Pick<Bot, 'status' | 'isLive' | 'hasPauseNewLotAdd'>>

/** Where a list of bots comes from, and where its switches are saved. */
export interface BotSource {
  list: List<Bot, BotFilters>
  stats: Readonly<Ref<BotListStats>>
  save: (change: Change) => Promise<ActionAnswer>
  /** The kind of record for `useAction`, so that steps on a bot that were begun on another screen are known here. */
  record: string
}

const FAILED = 'The bots could not be loaded'

/** Shows a saved change at once. The list that loads afterwards brings the figures. */
function changed(bot: Bot, { id, ...change }: Change): Bot {
  if (bot.id !== id) return bot
  const { hasPauseNewLotAdd: mayAddLots } = change
  if (mayAddLots === undefined) return { ...bot, ...change }
  return { ...bot, ...change, isInSafeMode: !mayAddLots }
}

/** The user's own bots. List and filters live in the store, and so outlast a visit to the screen. */
export function useOwnBots(): BotSource {
  const store = useBotListStore()
  const { items, stats, filters, itemsFailed } = storeToRefs(store)

  async function refresh({ silent }: { silent: boolean }) {
    await store.fetchBots(silent)
    if (itemsFailed.value) throw new Error(FAILED)
    return {}
  }
  const list = useList<Bot, BotFilters, object>(refresh, {
    fields: () => botFilterFields(items.value),
    values: filters,
    rows: items,
    keepsRows: true,
    immediate: false,
    report: 'none',
    failureText: FAILED,
  })

  return {
    list,
    stats,
    record: 'bot',
    async save(change) {
      if (!items.value.some(({ id }) => id === change.id)) throw new Error('Bot not found')
      const answer = await store.updateBots(change)
      items.value = items.value.map((bot) => changed(bot, change))
      return answer
    },
  }
}

/** The bots on the enterprise server that is allotted to the user. List and filters begin anew with each visit. */
export function useEnterpriseBots(): BotSource {
  type Answer = AnswerOf<'enterprise-bot', 'botList'>
  /**
   * The bots that the filters offer types of. `useList` asks for its fields before it returns a list to take them from.
   */
  const bots = shallowRef<Bot[]>([])
  const list: List<Bot, BotFilters, Answer> = useList(
    async ({ filters }: { filters: Partial<BotFilters> }) => {
      const answer = await remoteCall('enterprise-bot', 'botList', listArguments(filters))
      bots.value = recordsOf(answer.data)
      return { ...answer, data: bots.value }
    },
    {
      fields: () => botFilterFields(bots.value),
      immediate: false,
      onFailure: 'empty',
      report: 'log',
      label: 'Error fetching enterprise bots:',
      failureText: FAILED,
    },
  )
  return {
    list,
    stats: computed<BotListStats>((before) => list.answer?.meta?.stats ?? before ?? noStats()),
    record: 'enterprise bot',
    async save(change) {
      const answer = await remoteCall('enterprise-bot', 'saveBot', { data: change })
      for (const bot of list.rows) if (bot.id === change.id) list.replace(changed(bot, change))
      return answer
    },
  }
}
