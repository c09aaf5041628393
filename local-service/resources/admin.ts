import type { Call } from '../http/context'
import { positionsByBot, toBot } from '../world/botRecord'
import { PLANS } from '../world/plans'
import { pageOf, periodIn } from './lists'

export { deleteTradesAndBotData } from './dataDeletion'
export { impersonateUser } from './impersonation'
export { userList } from './userLists'

export const getPlans = () => ({ data: PLANS.map(({ id, name, cost }) => ({ id, name, cost })) })

export function adminBotsList({ world, args }: Call) {
  const positions = positionsByBot([...world.positions.values()])
  const period = periodIn(world, args)
  return pageOf(
    world.bots.map((bot) => toBot(world, bot, positions.get(bot) ?? [], period)),
    args,
    10_000,
  )
}
