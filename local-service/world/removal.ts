import { isOfCrowd } from './crowd'
import { removeBot } from './botSettings'
import type { BrokerAccount } from './brokerAccounts'
import type { Person } from './people'
import type { World } from './world'

function remove<Item>(items: Item[], isDoomed: (item: Item) => boolean): void {
  items.splice(0, items.length, ...items.filter((item) => !isDoomed(item)))
}

/** Removes a broker account. Bots that traded through it are left without one. */
export function removeBrokerAccount(world: World, account: BrokerAccount): void {
  remove(world.brokerAccounts, (other) => other === account)
  for (const bot of world.bots) if (bot.demate_accounts_model_id === account.id) bot.demate_accounts_model_id = null
}

/** Removes a person with all their records, so that all sums still agree. */
export function removePerson(world: World, person: Person): void {
  const isOwn = ({ userId }: { userId: number }) => userId === person.id
  for (const bot of world.botsOf(person.id)) removeBot(world, bot)
  remove(world.brokerAccounts, isOwn)
  remove(world.backtests, isOwn)
  remove(world.notifications, isOwn)
  remove(world.conversations, isOwn)
  remove(world.orderManagers, isOwn)
  const { seats, orders, payouts } = world.investments
  remove(seats, isOwn)
  remove(orders, isOwn)
  remove(payouts, isOwn)
  remove(world.billing.payments, isOwn)
  remove(world.billing.requests, isOwn)
  const { surveyAnswers, steps, walletCredits, billing } = world
  for (const held of [surveyAnswers, steps, walletCredits, billing.subscriptions]) held.delete(person.id)
  remove(world.uploads, isOwn)
  remove(world.aiMessages, isOwn)
  remove(isOfCrowd(person.id) ? world.crowd() : world.people, (other) => other === person)
}
