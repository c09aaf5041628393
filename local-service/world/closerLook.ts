import { createBrokerAccount, SESSION } from './brokerAccounts'
import { hasBroker, isOfCrowd, isTrader } from './crowd'
import { allotOrderManager } from './orderManagers'
import type { Person } from './people'
import type { World } from './world'

/** Gives a person of the crowd a broker account, with the machines behind it, once staff look at that person alone. */
export function lookCloser(world: World, { id: userId, name }: Person): void {
  if (!isOfCrowd(userId) || world.known.has(userId)) return
  world.known.add(userId)
  if (!hasBroker(world.seed, userId)) return
  const account = createBrokerAccount({
    id: world.nextId(),
    userId,
    name: `${name.split(' ')[0]}'s account`,
    providerId: `OB${userId}`,
    sessionUntil: isTrader(world.seed, userId) ? world.now() + SESSION : 0,
  })
  world.brokerAccounts.push(account)
  for (const bot of world.botsOf(userId)) bot.demate_accounts_model_id ??= account.id
  allotOrderManager(world, userId)
}
