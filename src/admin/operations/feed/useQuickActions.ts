import { ref } from 'vue'
import { pathCall } from '@/app/pathCall'
import { always, messageOf } from '@/shared/answers/failures'
import { toNumber } from '@/shared/formats/formatters'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { FeedActionCount } from '@/types/marketFeed'
import { askFeed } from './api'
import { estimateOf, FEED_QUICK_ACTIONS, type FeedQuickAction, type FeedQuickActionKey } from './quickActions'

/** An action with the count of the records that it would touch. */
interface FeedQuestion {
  id: FeedQuickActionKey
  affectedCount: number
  breakdown: NonNullable<FeedActionCount['breakdown']>
  estimate: NonNullable<FeedActionCount['estimate']>
}

/** Counts what an action would touch, asks, and starts it. A question always shows the count of its own action. */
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
      const what = FEED_QUICK_ACTIONS[id].count
      const answer = await askFeed(() => pathCall('GET /admin/market-feed-manager/count/:what', { at: { what } }))
      const { count, breakdown } = answer
      return { id, affectedCount: toNumber(count), breakdown: breakdown ?? {}, estimate: estimateOf(id, answer) }
    },
    { initial: null, immediate: false, report: 'notice', failureText: always('Failed to fetch count') },
  )

  async function open(key: FeedQuickActionKey): Promise<void> {
    chosen = key
    if (await load()) isOpen.value = true
  }

  const send = ({ order, scope }: FeedQuickAction) => pathCall(order, { at: { scope } })
  const dispatch = useAction(({ id }: FeedQuestion) => send(FEED_QUICK_ACTIONS[id]), {
    done: 'Action dispatched',
    failed: (error) => messageOf(error, 'Action failed'),
    then(_, { id }) {
      if (question.value?.id === id) isOpen.value = false
    },
    async shows() {
      // A question that is still open shows how many records there are by now.
      const loaded = await Promise.all([loadStatus(), !isOpen.value || load()])
      return loaded.every(Boolean)
    },
  })

  return { isOpen, question, counting, open, dispatch }
}
