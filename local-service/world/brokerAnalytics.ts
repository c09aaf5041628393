import type { BrokerAnalytics, IntegrationPriority } from '@/types/brokerAnalytics'
import { BROKER_CATALOGUE, type Broker } from './brokerCatalogue'
import { isOfCrowd } from './crowd'
import { percentOf } from './figures'
import { chance } from './random'
import type { World } from './world'

/**
 * The user's answers to the broker survey. Most of the crowd have answered it too, and the first brokers are the best
 * known.
 */
function answersOf(world: World, userId: number): Iterable<string> {
  const answers = world.surveyAnswers.get(userId)
  if (answers || !isOfCrowd(userId) || chance(world.seed, userId, 20) > 0.7) return answers ?? []
  const place = Math.floor(chance(world.seed, userId, 21) ** 2 * (BROKER_CATALOGUE.length - 1))
  return [BROKER_CATALOGUE[place]?.slug ?? '']
}

function priorityOf({ api_pricing }: Broker, share: number): IntegrationPriority {
  if (api_pricing === 'On request') return 'not_available'
  if (!share) return 'none'
  if (share >= 15) return 'high'
  return share >= 8 ? 'medium' : 'low'
}

export function brokerAnalytics(world: World): BrokerAnalytics {
  const everybody = [...world.people, ...world.crowd()]
  const selections = everybody.flatMap(({ id }) => [...answersOf(world, id)])
  return {
    total_users: everybody.length,
    total_selections: selections.length,
    providers: BROKER_CATALOGUE.map((broker) => {
      const count = selections.filter((slug) => slug === broker.slug).length
      const share = percentOf(count, selections.length)
      return {
        id: broker.id,
        slug: broker.slug,
        name: broker.name,
        logo_url: broker.logo_url ?? null,
        broker_type: broker.broker_type ?? 'discount',
        user_count: count,
        adoption_percentage: percentOf(count, everybody.length),
        stake_share_percentage: share,
        integration_priority: priorityOf(broker, share),
      }
    }),
  }
}
