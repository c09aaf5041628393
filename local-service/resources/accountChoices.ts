import type { DematAccountChoice } from '@/types/orderManager'
import { brokerNamed } from '../world/brokerCatalogue'
import type { World } from '../world/world'

/** The broker accounts of all users. */
export const accountChoices = (world: World): DematAccountChoice[] =>
  world.brokerAccounts.map(({ id, name, userId, broker }) => {
    const owner = world.person(userId)
    return { id, name, user_name: owner?.name, user_email: owner?.email, provider_name: brokerNamed(broker)?.name }
  })
