import type { Call } from '../http/context'
import { positionsByBot, toBot } from '../world/botRecord'
import { toSessionUser } from '../world/people'
import { pageOf, periodIn } from './lists'

export { deleteTradesAndBotData } from './dataDeletion'
export { impersonateUser } from './impersonation'

export function userList({ world, args }: Call) {
  return pageOf(world.people.map(toSessionUser), args, 1_000)
}

export function adminBotsList({ world, args }: Call) {
  const positions = positionsByBot([...world.positions.values()])
  const period = periodIn(world, args)
  return pageOf(
    world.bots.map((bot) => toBot(world, bot, positions.get(bot) ?? [], period)),
    args,
    10_000,
  )
}
