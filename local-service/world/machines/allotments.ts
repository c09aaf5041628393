import type { AllottedUsers } from '@/types/allotment'
import { removeBot } from '../botSettings'
import { isoText } from '../calendar'
import type { Person } from '../people'
import type { World } from '../world'

const DAY = 86_400_000

const botsThere = ({ bots }: World, userId: number) => bots.filter((bot) => bot.isEnterprise && bot.userId === userId)

/** The users whose bots run on the enterprise machine, latest first. */
export function allottedUsers(world: World): AllottedUsers {
  const { allottedAt, beganAt } = world.operations
  const ids = new Set([...world.people.map(({ id }) => id), ...allottedAt.keys()])
  const people = [...ids].flatMap((id) => world.person(id) ?? []).filter((person) => person.isEnterpriseAllotted)
  const timeOf = ({ id }: Person) => allottedAt.get(id) ?? beganAt - 20 * DAY
  return {
    allotted_users: people
      .sort((one, other) => timeOf(other) - timeOf(one))
      .map((person) => ({
        id: person.id,
        user_id: person.id,
        is_demo: false,
        user: { name: person.name, email: person.email, telegram_id: person.telegram_id },
        bots_count: botsThere(world, person.id).length,
        allotted_at: isoText(timeOf(person)),
      })),
    total_bots: world.bots.filter((bot) => bot.isEnterprise).length,
  }
}

/** Brings a user onto the enterprise machine. Their bots get copies there, which are off until somebody starts them. */
export function allot(world: World, person: Person): void {
  const copies = world
    .botsOf(person.id)
    .filter((bot) => !bot.isEnterprise)
    .map((bot) => ({ ...bot, id: world.nextId(), isEnterprise: true, status: false, isLive: false }))
  world.bots.push(...copies)
  person.isEnterpriseAllotted = true
  world.operations.allottedAt.set(person.id, world.now())
}

/** Takes a user off the enterprise machine, with the bots there. Bots on the hub stay. */
export function disAllot(world: World, person: Person): void {
  for (const bot of botsThere(world, person.id)) removeBot(world, bot)
  person.isEnterpriseAllotted = false
  world.operations.allottedAt.delete(person.id)
}
