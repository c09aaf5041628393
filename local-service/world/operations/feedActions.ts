import type { FeedActionCount } from '@/types/marketFeed'
import { instrumentsOf } from '../derivatives'
import type { World } from '../world'
import { goOn, pendingAt } from './backlog'
import { feedProgram, recordAction } from './feed'
import { instrumentCounts } from './feedStatus'

/** How many instruments fit into one call for data. */
const PER_CALL = 50

const expiredOf = (world: World) =>
  instrumentsOf(world).filter(({ id, isExpired }) => isExpired && !world.operations.feed.cleaned.has(id))

/** For each kind of record, how many an action would touch. */
export const COUNTS: Record<string, (world: World) => FeedActionCount> = {
  instruments(world) {
    const { active, indices_count: indices } = instrumentCounts(world)
    return {
      count: active,
      breakdown: { indices, options: active - indices },
      estimate: { api_calls: Math.ceil(active / PER_CALL) },
    }
  },
  indices: (world) => ({ count: instrumentCounts(world).indices_count, estimate: { api_calls: 1 } }),
  'all-records'(world) {
    const { active } = instrumentCounts(world)
    const expired = expiredOf(world).length
    return { count: active + expired, breakdown: { active, expired } }
  },
  expired(world) {
    const count = expiredOf(world).length
    return { count, estimate: { affected_records: count } }
  },
}

/** Asks for new data of all instruments or of the indices. The jobs wait in the feed's queue like all others. */
export function forceUpdate(world: World, user: string, scope: 'all' | 'indices'): void {
  const { count = 0 } = COUNTS[scope === 'all' ? 'instruments' : 'indices']?.(world) ?? {}
  const program = feedProgram(world)
  goOn(world, program, { pending: pendingAt(world, program, world.now()) + Number(count) })
  recordAction(world, user, { action: 'force-update', scope, count: Number(count) })
}

/** Removes data of instruments. Those still traded get new data at once; expired ones stay empty. */
export function clean(world: World, user: string, scope: 'all' | 'expired'): void {
  const { count = 0 } = COUNTS[scope === 'all' ? 'all-records' : 'expired']?.(world) ?? {}
  for (const { id } of expiredOf(world)) world.operations.feed.cleaned.add(id)
  recordAction(world, user, { action: 'clean', scope, count: Number(count) })
}
