import { ref } from 'vue'
import { pathCall } from '@/app/pathCall'
import { messageOf } from '@/shared/answers/failures'
import { useLoad, type LoadContext } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { FeedManagerStatus, FeedType, MachineFeedType } from '@/types/marketFeed'
import { askFeed } from './api'

/**
 * Loads how the feed does, and starts, stops and switches it. The feed's type comes from two loads and from a switch:
 * an answer that was asked for before the switch doesn't change the type back.
 */
export function useMarketFeed() {
  const type = ref<FeedType>('hybrid')
  let switches = 0

  /**
   * To be called before a request. The returned function takes the type from the answer, unless somebody has switched
   * since.
   */
  function typeReader({ isWanted }: LoadContext) {
    const before = switches
    return (told?: FeedType) => {
      if (isWanted() && before === switches) type.value = told || 'hybrid'
    }
  }

  const status = useLoad<FeedManagerStatus | null>(
    async (ask) => {
      const readType = typeReader(ask)
      const answer = await askFeed(() => pathCall('GET /admin/market-feed-manager/status'))
      readType(answer.status?.type)
      return answer
    },
    { initial: null, failureText: (error) => messageOf(error, 'Failed to load status') },
  )

  const machine = useLoad<MachineFeedType | null>(
    async (ask) => {
      const readType = typeReader(ask)
      const answer = await askFeed(() => pathCall('GET /admin/market-feed-manager/machine-feed-type'))
      readType(answer.type)
      return answer
    },
    { initial: null, report: 'none' },
  )

  const power = useAction((wish: 'start' | 'stop') => pathCall(`POST /admin/market-feed-manager/${wish}`), {
    done: (_, wish) => `MarketFeedManager ${wish === 'start' ? 'started' : 'stopped'}`,
    failed: (error, wish) => messageOf(error, `Failed to ${wish}`),
    record: () => 'market feed',
    shows: status.load,
  })

  async function loadType(): Promise<boolean> {
    switches += 1
    const loaded = await Promise.all([status.load(), machine.load()])
    return loaded.every(Boolean)
  }

  const change = useAction(
    (type: FeedType) => pathCall('POST /admin/market-feed-manager/switch/:type', { at: { type } }),
    {
      record: () => 'market feed type',
      done: (_, wanted) => `Switched to ${wanted}`,
      failed: (error) => messageOf(error, 'Failed to switch'),
      then: (_, wanted) => (type.value = wanted),
      shows: loadType,
    },
  )

  async function switchTo(wanted: FeedType): Promise<void> {
    if (wanted !== type.value) await change.run(wanted)
  }

  return { type, status, machine, power, switchTo, switching: change.busy }
}
