import { ref } from 'vue'
import { toNumber } from '@/shared/formatters'
import { useAction } from '@/shared/useAction'
import { useLoad } from '@/shared/useLoad'
import type { FeedActionCount } from '@/types/marketFeed'
import { askFeed, feedErrorText, tellFeed } from './api'
import { estimateOf, FEED_QUICK_ACTIONS, type FeedQuickActionKey } from './quickActions'

/** An action together with what was counted for it. */
interface FeedQuestion {
  id: FeedQuickActionKey
  affectedCount: number
  breakdown: NonNullable<FeedActionCount['breakdown']>
  estimate: NonNullable<FeedActionCount['estimate']>
}

/** Counts what an action would touch, asks, and has it done. The count and the question always belong together. */
export function useQuickActions(loadStatus: () => Promise<boolean>) {
  const isOpen = ref(false)
  let chosen: FeedQuickActionKey = 'force-update-all'

  const {
    data: question,
    loading: counting,
    load,
  } = useLoad<FeedQuestion | null>(
    async () => {
      const id = chosen
      const answer = await askFeed<FeedActionCount>(FEED_QUICK_ACTIONS[id].countPath)
      const { count, breakdown } = answer
      return { id, affectedCount: toNumber(count), breakdown: breakdown ?? {}, estimate: estimateOf(id, answer) }
    },
    { initial: null, immediate: false, report: 'notice', failureText: () => 'Failed to fetch count' },
  )

  async function open(key: FeedQuickActionKey): Promise<void> {
    chosen = key
    if (await load()) isOpen.value = true
  }

  const dispatch = useAction(({ id }: FeedQuestion) => tellFeed(FEED_QUICK_ACTIONS[id].actionPath), {
    done: 'Action dispatched',
    failed: (error) => feedErrorText(error, 'Action failed'),
    then(_, { id }) {
      if (question.value?.id === id) isOpen.value = false
    },
    async recheck() {
      const loaded = await Promise.all([load(), loadStatus()])
      return loaded.every(Boolean)
    },
  })

  return { isOpen, question, counting, open, dispatch }
}
