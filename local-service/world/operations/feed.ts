import type { FeedActionLog, FeedType } from '@/types/marketFeed'
import { isoText } from '../calendar'
import type { World } from '../world'
import type { FeedToken } from './feedTokens'
import { usualTokens } from './feedTokens'
import type { RunningProgram } from './operations'
import { isDone, programNamed } from './supervisor'

const KEPT_ACTIONS = 20

/** The feed of market prices. They come in while its program runs. */
export interface Feed {
  type: FeedType
  /** The time at which staff chose the type; null if it comes from the configuration. */
  chosenAt: number | null
  /** The staff's steps on the feed, latest first. */
  actions: FeedActionLog[]
  tokens: FeedToken[]
  /** Ids of expired instruments whose data were removed. */
  cleaned: Set<number>
}

export const newFeed = (now: number): Feed => ({
  type: 'hybrid',
  chosenAt: null,
  actions: [],
  cleaned: new Set(),
  tokens: usualTokens(now),
})

export function feedProgram(world: World): RunningProgram {
  const program = programNamed(world, 'market-feed')
  if (!program) throw new Error('Nothing feeds the market data')
  return program
}

/** Whether data came in at this market time. */
export const wasFed = (world: World, at: number) => isDone(world, 'feed', world.now() - (world.time() - at))

export function recordAction(
  world: World,
  user: string,
  { action, scope, count }: { action: string; scope?: string; count?: number },
): void {
  const { feed } = world.operations
  const entry: FeedActionLog = {
    id: Number(feed.actions[0]?.id ?? 0) + 1,
    action,
    scope,
    affected_count: count,
    user_name: user,
    created_at: isoText(world.now()),
  }
  feed.actions = [entry, ...feed.actions].slice(0, KEPT_ACTIONS)
}
